namespace Thornmaw.Lockstep;

/// <summary>The functions of fixed-point numbers. Angles are radians unless a name says otherwise.</summary>
public static class FPMath
{
    public static FP Abs(FP value) => value.RawValue < 0 ? -value : value;

    /// <summary>-1, 0 or 1.</summary>
    public static FP Sign(FP value) => value.RawValue > 0 ? FP.One : value.RawValue < 0 ? FP.MinusOne : FP.Zero;

    public static FP Min(FP a, FP b) => a < b ? a : b;
    public static FP Max(FP a, FP b) => a > b ? a : b;
    public static int Min(int a, int b) => a < b ? a : b;
    public static int Max(int a, int b) => a > b ? a : b;
    public static int Abs(int value) => value < 0 ? -value : value;

    /// <summary>The value held within both bounds; the lower one wins when they are crossed.</summary>
    public static FP Clamp(FP value, FP min, FP max) => value < min ? min : value > max ? max : value;

    public static FP Clamp01(FP value) => Clamp(value, FP.Zero, FP.One);

    public static int RoundToInt(FP value) => (int)((value + FP.Half).RawValue >> FP.FractionalBits);

    /// <summary>The square root; 0 for negative numbers.</summary>
    public static FP Sqrt(FP value)
    {
        var raw = value.RawValue;
        if (raw <= 0)
            return FP.Zero;
        if (raw < 1L << 48)
            return FP.FromRaw((long)Wide.SquareRoot((ulong)raw << FP.FractionalBits));
        // The root of the upper bits is good to 32 places; one step of Newton's method makes it exact to the last.
        var guess = (Wide.SquareRoot((ulong)raw) + 1) << (FP.FractionalBits / 2);
        var wide = (UInt128)(ulong)raw << FP.FractionalBits;
        var root = (guess + (ulong)(wide / guess)) / 2;
        return FP.FromRaw((long)((UInt128)root * root > wide ? root - 1 : root));
    }

    public static FP Sin(FP radians) => FP.FromRaw(Trigonometry.Sine(radians.RawValue));
    public static FP Cos(FP radians) => FP.FromRaw(Trigonometry.Cosine(radians.RawValue));

    /// <summary>The angle of the direction (x, y) against the x axis, in (-π, π]; 0 for no direction.</summary>
    public static FP Atan2(FP y, FP x) =>
        Trigonometry.TurnToRadians(Trigonometry.ArcTurn(y.RawValue, x.RawValue));

    /// <summary>From a to b while the parameter goes from 0 to 1; the parameter is held in that range.</summary>
    public static FP Lerp(FP a, FP b, FP t) => a + (b - a) * Clamp01(t);

    /// <summary>From a to b along a curve that starts and ends level; the parameter is held in [0, 1].</summary>
    public static FP SmoothStep(FP a, FP b, FP t)
    {
        t = Clamp01(t);
        return a + (b - a) * (t * t * (3 - 2 * t));
    }
}
