namespace Thornmaw.Lockstep;

/// <summary>A point or direction in space: x right, y up, z forward.</summary>
public struct FPVector3(FP x, FP y, FP z) : IEquatable<FPVector3>
{
    public FP X = x;
    public FP Y = y;
    public FP Z = z;

    public static FPVector3 Zero => default;
    public static FPVector3 Up => new(0, 1, 0);
    public static FPVector3 Down => new(0, -1, 0);
    public static FPVector3 Right => new(1, 0, 0);
    public static FPVector3 Forward => new(0, 0, 1);
    public static FPVector3 Back => new(0, 0, -1);

    public readonly FP SqrMagnitude => X * X + Y * Y + Z * Z;
    public readonly FP Magnitude => FP.FromRaw(VectorLength.Of(X.RawValue, Y.RawValue, Z.RawValue));

    /// <summary>The same direction with length 1; the zero vector stays zero.</summary>
    public readonly FPVector3 Normalized
    {
        get
        {
            var x = X.RawValue;
            var y = Y.RawValue;
            var z = Z.RawValue;
            VectorLength.Normalize(ref x, ref y, ref z);
            return new(FP.FromRaw(x), FP.FromRaw(y), FP.FromRaw(z));
        }
    }

    public static FP Dot(FPVector3 a, FPVector3 b) => a.X * b.X + a.Y * b.Y + a.Z * b.Z;

    public static FPVector3 Cross(FPVector3 a, FPVector3 b) =>
        new(a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X);

    public static FP Distance(FPVector3 a, FPVector3 b) => (a - b).Magnitude;
    public static FP DistanceSquared(FPVector3 a, FPVector3 b) => (a - b).SqrMagnitude;

    /// <summary>The angle between two directions in degrees, from 0 to 180; 0 when one is zero.</summary>
    public static FP Angle(FPVector3 a, FPVector3 b)
    {
        a = a.Normalized;
        b = b.Normalized;
        return Trigonometry.TurnToDegrees(Trigonometry.ArcTurn(Cross(a, b).Magnitude.RawValue, Dot(a, b).RawValue));
    }

    /// <summary>From a to b while the parameter goes from 0 to 1; the parameter is held in that range.</summary>
    public static FPVector3 Lerp(FPVector3 a, FPVector3 b, FP t) => a + (b - a) * FPMath.Clamp01(t);

    public static FPVector3 ClampMagnitude(FPVector3 vector, FP length)
    {
        var magnitude = vector.Magnitude;
        return magnitude > length ? vector * length / magnitude : vector;
    }

    public static FPVector3 operator +(FPVector3 a, FPVector3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static FPVector3 operator -(FPVector3 a, FPVector3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static FPVector3 operator -(FPVector3 a) => new(-a.X, -a.Y, -a.Z);
    public static FPVector3 operator *(FPVector3 a, FP b) => new(a.X * b, a.Y * b, a.Z * b);
    public static FPVector3 operator *(FP a, FPVector3 b) => b * a;
    public static FPVector3 operator /(FPVector3 a, FP b) => new(a.X / b, a.Y / b, a.Z / b);
    public static bool operator ==(FPVector3 a, FPVector3 b) => a.X == b.X && a.Y == b.Y && a.Z == b.Z;
    public static bool operator !=(FPVector3 a, FPVector3 b) => !(a == b);

    public readonly bool Equals(FPVector3 other) => this == other;
    public override readonly bool Equals(object? other) => other is FPVector3 vector && Equals(vector);

    public override readonly int GetHashCode() =>
        unchecked(((17 * 31 + X.GetHashCode()) * 31 + Y.GetHashCode()) * 31 + Z.GetHashCode());

    public override readonly string ToString() => $"({X}, {Y}, {Z})";
}
