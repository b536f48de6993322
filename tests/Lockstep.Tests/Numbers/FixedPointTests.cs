using Xunit;

namespace Thornmaw.Lockstep.Tests.Numbers;

public sealed class FixedPointTests
{
    private const int Samples = 1_000_000;

    /// <summary>Magnitudes are spread evenly over the bits, so that small, usual and huge numbers all occur.</summary>
    private static long Draw(Random random, int maxBits)
    {
        var size = random.NextInt64(1L << random.Next(1, maxBits));
        return random.Next(2) == 0 ? size : -size;
    }

    [Fact]
    public void ProductsAndQuotientsAreExactAndCutTowardsZero()
    {
        var random = new Random(1);
        for (var i = 0; i < Samples; i++)
        {
            var (a, b) = (Draw(random, 62), Draw(random, 40));
            var product = (Int128)a * b / 65536;
            if (product == (long)product)
                Assert.Equal((long)product, (FP.FromRaw(a) * FP.FromRaw(b)).RawValue);
            var quotient = b == 0 ? Int128.MaxValue : (Int128)a * 65536 / b;
            if (quotient == (long)quotient)
                Assert.Equal((long)quotient, (FP.FromRaw(a) / FP.FromRaw(b)).RawValue);
        }
        Assert.Equal(2184533, ((FP)100 / 3).RawValue);
        Assert.Equal(2184533, ((FP)100 / (FP)3).RawValue);
    }

    [Fact]
    public void SquareRootsAreTheExactRootCut()
    {
        var random = new Random(2);
        for (var i = 0; i < Samples; i++)
            Check(Math.Abs(Draw(random, 63)));
        for (var i = 0L; i < 3000; i++)
        {
            Check(i);
            Check(i * i << 16);
            Check((i * i << 16) - 1);
            Check(long.MaxValue - i);
        }

        static void Check(long raw)
        {
            if (raw < 0)
                return;
            UInt128 root = (ulong)FPMath.Sqrt(FP.FromRaw(raw)).RawValue, square = (UInt128)(ulong)raw << 16;
            Assert.True(root * root <= square && (root + 1) * (root + 1) > square, $"sqrt of raw {raw} gave raw {root}");
        }
    }

    [Fact]
    public void SineCosineAndArctangentAreRightToTheLastBit()
    {
        var random = new Random(3);
        for (var i = 0; i < Samples; i++)
        {
            // Beyond this size, a double is too inexact for the argument of the reference.
            var angle = FP.FromRaw(Draw(random, 40));
            Close(Math.Sin(angle.AsDouble), FPMath.Sin(angle));
            Close(Math.Cos(angle.AsDouble), FPMath.Cos(angle));
            var (x, y) = (FP.FromRaw(Draw(random, 62)), FP.FromRaw(Draw(random, 62)));
            Close(Math.Atan2(y.AsDouble, x.AsDouble), FPMath.Atan2(y, x));
        }
        Assert.Equal(1, FPMath.Sin(FP.PiOver2));
        Assert.Equal(0, FPMath.Cos(FP.PiOver2));
        Assert.Equal(0, FPMath.Atan2(0, 0));

        static void Close(double expected, FP actual) =>
            Assert.True(Math.Abs(expected * 65536 - actual.RawValue) < 1, $"expected {expected}, got {actual}");
    }

    [Theory]
    [InlineData("0.1", 6553)]
    [InlineData("-0.1", -6553)]
    [InlineData("0.01", 655)]
    [InlineData("12", 12 << 16)]
    [InlineData("1e-3", 65)]
    [InlineData("140737488355327", 140737488355327 << 16)]
    public void DecimalsAreReadByIntegerArithmetic(string text, long raw) =>
        Assert.Equal(raw, FP.Parse(text).RawValue);

    [Theory]
    [InlineData("")]
    [InlineData("1,5")]
    [InlineData("NaN")]
    [InlineData("140737488355328")]
    [InlineData("1e40")]
    public void TextsThatAreNoNumberInRangeAreRefused(string text) =>
        Assert.Throws<FormatException>(() => FP.Parse(text));

    [Fact]
    public void VectorsKeepLengthAndDirectionAtEverySize()
    {
        var random = new Random(4);
        for (var i = 0; i < 200_000; i++)
        {
            var v = new FPVector3(FP.FromRaw(Draw(random, 45)), FP.FromRaw(Draw(random, 45)), FP.FromRaw(Draw(random, 45)));
            var length = Math.Sqrt((double)v.X * (double)v.X + (double)v.Y * (double)v.Y + (double)v.Z * (double)v.Z);
            if (length == 0)
                continue;
            Assert.InRange((double)v.Magnitude, length * 0.99999999 - 2 / 65536.0, length * 1.00000001);
            var unit = v.Normalized;
            Assert.InRange((double)unit.X * 65536, (double)v.X / length * 65536 - 1, (double)v.X / length * 65536 + 1);
            Assert.True(FPVector3.ClampMagnitude(v, 1).Magnitude <= 1);
            Assert.InRange((double)unit.Z * 65536, (double)v.Z / length * 65536 - 1, (double)v.Z / length * 65536 + 1);
        }
        Assert.Equal(FPVector2.Zero, FPVector2.Zero.Normalized);
        Assert.Equal(FPVector3.Zero, FPVector3.Zero.Normalized);
        Assert.Equal(new FPVector2(3, 4), FPVector2.ClampMagnitude(new(3, 4), 5));
        Assert.Equal(5, FPVector2.ClampMagnitude(new(30, 40), 5).Magnitude);
    }

    [Fact]
    public void AnglesBetweenDirectionsHaveNoSign()
    {
        Assert.Equal(90, FPVector2.Angle(FPVector2.Up, FPVector2.Right));
        Assert.Equal(90, FPVector2.Angle(FPVector2.Up, FPVector2.Left));
        Assert.Equal(45, FPVector2.Angle(FPVector2.Up, new(7, 7)));
        Assert.Equal(180, FPVector3.Angle(FPVector3.Forward, FPVector3.Back));
        Assert.Equal(0, FPVector2.Angle(FPVector2.Up, FPVector2.Zero));
    }

    [Fact]
    public void RotationsTurnForwardToTheRightAndMeetTheirTarget()
    {
        var right = FPQuaternion.Euler(0, 90, 0) * FPVector3.Forward;
        Near(FPVector3.Right, right);
        Near(FPVector3.Down, FPQuaternion.AngleAxis(90, FPVector3.Right) * FPVector3.Forward);

        var random = new Random(5);
        for (var i = 0; i < 20_000; i++)
        {
            var direction = new FPVector3(FP.FromRaw(Draw(random, 20)), FP.FromRaw(Draw(random, 20)), FP.FromRaw(Draw(random, 20)));
            if (direction == FPVector3.Zero)
                continue;
            var look = FPQuaternion.LookRotation(direction, FPVector3.Up);
            Near(direction.Normalized, look * FPVector3.Forward);
            Assert.True((look * FPVector3.Up).Y >= FP.FromRaw(-40), $"{direction} looks upside down");
        }

        var start = FPQuaternion.LookRotation(FPVector3.Forward, FPVector3.Up);
        var goal = FPQuaternion.LookRotation(FPVector3.Right, FPVector3.Up);
        Near(FPQuaternion.Euler(0, 30, 0) * FPVector3.Forward, FPQuaternion.RotateTowards(start, goal, 30) * FPVector3.Forward);
        Assert.Equal(goal, FPQuaternion.RotateTowards(start, goal, 91));

        static void Near(FPVector3 expected, FPVector3 actual) =>
            Assert.True((expected - actual).Magnitude < FP.FromRaw(30), $"expected {expected}, got {actual}");
    }

    /// <summary>The sum was taken once and has to come out on every processor and system.</summary>
    [Fact]
    public void ALongCalculationEndsInTheRecordedSum()
    {
        var state = 0x9E3779B97F4A7C15UL;
        var sum = 0UL;
        for (var i = 0; i < 300_000; i++)
        {
            var a = FP.FromRaw((long)Next() >> 30);
            var b = FP.FromRaw((long)Next() >> 36);
            var v = new FPVector3(a, b, a - b);
            Add(a * b);
            Add(b == 0 ? 0 : a / b);
            Add(FPMath.Sqrt(FPMath.Abs(a)));
            Add(FPMath.Sin(a) + FPMath.Cos(b) + FPMath.Atan2(a, b));
            Add(v.Magnitude);
            Add((FPQuaternion.AngleAxis(b, v) * v.Normalized).X);
            Add(FPQuaternion.LookRotation(v, FPVector3.Up).W);
        }
        Assert.Equal(2495073061820257032UL, sum);

        void Add(FP value) => sum = unchecked(sum * 1099511628211UL + (ulong)value.RawValue);

        ulong Next()
        {
            state ^= state << 13;
            state ^= state >> 7;
            return state ^= state << 17;
        }
    }
}
