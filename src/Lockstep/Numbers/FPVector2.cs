namespace Thornmaw.Lockstep;

/// <summary>A point or direction on the ground plane of the simulation.</summary>
public struct FPVector2(FP x, FP y) : IEquatable<FPVector2>
{
    public FP X = x;
    public FP Y = y;

    public static FPVector2 Zero => default;
    public static FPVector2 Up => new(0, 1);
    public static FPVector2 Right => new(1, 0);
    public static FPVector2 Left => new(-1, 0);

    public readonly FP SqrMagnitude => X * X + Y * Y;
    public readonly FP Magnitude => FP.FromRaw(VectorLength.Of(X.RawValue, Y.RawValue, 0));

    /// <summary>The same direction with length 1; the zero vector stays zero.</summary>
    public readonly FPVector2 Normalized
    {
        get
        {
            var x = X.RawValue;
            var y = Y.RawValue;
            var z = 0L;
            VectorLength.Normalize(ref x, ref y, ref z);
            return new(FP.FromRaw(x), FP.FromRaw(y));
        }
    }

    public static FP Dot(FPVector2 a, FPVector2 b) => a.X * b.X + a.Y * b.Y;

    /// <summary>Above zero when b lies counter-clockwise of a.</summary>
    public static FP Cross(FPVector2 a, FPVector2 b) => a.X * b.Y - a.Y * b.X;

    public static FP Distance(FPVector2 a, FPVector2 b) => (a - b).Magnitude;
    public static FP DistanceSquared(FPVector2 a, FPVector2 b) => (a - b).SqrMagnitude;

    /// <summary>The angle between two directions in degrees, from 0 to 180, whichever way round; 0 when one is zero.</summary>
    public static FP Angle(FPVector2 a, FPVector2 b)
    {
        a = a.Normalized;
        b = b.Normalized;
        return Trigonometry.TurnToDegrees(Trigonometry.ArcTurn(FPMath.Abs(Cross(a, b)).RawValue, Dot(a, b).RawValue));
    }

    /// <summary>From a to b while the parameter goes from 0 to 1; the parameter is held in that range.</summary>
    public static FPVector2 Lerp(FPVector2 a, FPVector2 b, FP t) => a + (b - a) * FPMath.Clamp01(t);

    public static FPVector2 ClampMagnitude(FPVector2 vector, FP length)
    {
        var magnitude = vector.Magnitude;
        return magnitude > length ? vector * length / magnitude : vector;
    }

    public static FPVector2 operator +(FPVector2 a, FPVector2 b) => new(a.X + b.X, a.Y + b.Y);
    public static FPVector2 operator -(FPVector2 a, FPVector2 b) => new(a.X - b.X, a.Y - b.Y);
    public static FPVector2 operator -(FPVector2 a) => new(-a.X, -a.Y);
    public static FPVector2 operator *(FPVector2 a, FP b) => new(a.X * b, a.Y * b);
    public static FPVector2 operator *(FP a, FPVector2 b) => b * a;
    public static FPVector2 operator /(FPVector2 a, FP b) => new(a.X / b, a.Y / b);
    public static bool operator ==(FPVector2 a, FPVector2 b) => a.X == b.X && a.Y == b.Y;
    public static bool operator !=(FPVector2 a, FPVector2 b) => !(a == b);

    public readonly bool Equals(FPVector2 other) => this == other;
    public override readonly bool Equals(object? other) => other is FPVector2 vector && Equals(vector);
    public override readonly int GetHashCode() => unchecked((17 * 31 + X.GetHashCode()) * 31 + Y.GetHashCode());
    public override readonly string ToString() => $"({X}, {Y})";
}
