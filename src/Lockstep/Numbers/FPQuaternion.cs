namespace Thornmaw.Lockstep;

/// <summary>A rotation in space. A positive angle about the vertical turns forward towards right.</summary>
public struct FPQuaternion(FP x, FP y, FP z, FP w) : IEquatable<FPQuaternion>
{
    public FP X = x;
    public FP Y = y;
    public FP Z = z;
    public FP W = w;

    public static FPQuaternion Identity => new(0, 0, 0, 1);

    public readonly FPQuaternion Conjugated => new(-X, -Y, -Z, W);

    /// <summary>Turns by the given degrees about the forward, the right and the vertical axis, in this order.</summary>
    public static FPQuaternion Euler(FP x, FP y, FP z) =>
        AngleAxis(y, FPVector3.Up) * AngleAxis(x, FPVector3.Right) * AngleAxis(z, FPVector3.Forward);

    public static FPQuaternion Euler(FPVector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    public static FPQuaternion AngleAxis(FP degrees, FPVector3 axis)
    {
        // Turns degrees into half the angle in radians with one division. With FP.Deg2Rad, three digits would be lost.
        var half = FP.FromRaw(degrees.RawValue * 571 / 65432);
        var direction = axis.Normalized * FPMath.Sin(half);
        return new(direction.X, direction.Y, direction.Z, FPMath.Cos(half));
    }

    /// <summary>The rotation that turns forward into the given direction and keeps the top as near as it can to up.</summary>
    public static FPQuaternion LookRotation(FPVector3 forward, FPVector3 up)
    {
        forward = forward.Normalized;
        if (forward == FPVector3.Zero)
            return Identity;
        var right = FPVector3.Cross(up, forward).Normalized;
        if (right == FPVector3.Zero)
            right = FPVector3.Cross(forward.Y == 0 ? FPVector3.Up : FPVector3.Forward, forward).Normalized;
        up = FPVector3.Cross(forward, right);
        return FromAxes(right, up, forward);
    }

    /// <summary>Turns a towards b by at most the given degrees, the short way.</summary>
    public static FPQuaternion RotateTowards(FPQuaternion a, FPQuaternion b, FP maxDegrees)
    {
        var way = b * a.Conjugated;
        var angle = 2 * HalfAngle(way, out var axis);
        return angle <= maxDegrees || axis == FPVector3.Zero ? b : (AngleAxis(maxDegrees, axis) * a).Normalized;
    }

    public readonly FPQuaternion Normalized
    {
        get
        {
            var length = FPMath.Sqrt(X * X + Y * Y + Z * Z + W * W);
            return length == 0 ? Identity : new(X / length, Y / length, Z / length, W / length);
        }
    }

    /// <summary>Turns by b first, then by a.</summary>
    public static FPQuaternion operator *(FPQuaternion a, FPQuaternion b) => new(
        a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y,
        a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
        a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W,
        a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z);

    public static FPVector3 operator *(FPQuaternion rotation, FPVector3 vector)
    {
        var axis = new FPVector3(rotation.X, rotation.Y, rotation.Z);
        var side = 2 * FPVector3.Cross(axis, vector);
        return vector + rotation.W * side + FPVector3.Cross(axis, side);
    }

    public static bool operator ==(FPQuaternion a, FPQuaternion b) =>
        a.X == b.X && a.Y == b.Y && a.Z == b.Z && a.W == b.W;

    public static bool operator !=(FPQuaternion a, FPQuaternion b) => !(a == b);

    public readonly bool Equals(FPQuaternion other) => this == other;
    public override readonly bool Equals(object? other) => other is FPQuaternion rotation && Equals(rotation);

    public override readonly int GetHashCode() =>
        unchecked(new FPVector3(X, Y, Z).GetHashCode() * 31 + W.GetHashCode());

    public override readonly string ToString() => $"({X}, {Y}, {Z}, {W})";

    private static FP HalfAngle(FPQuaternion rotation, out FPVector3 axis)
    {
        // A rotation and its negative are the same turn; the one with w ≥ 0 is the short way.
        axis = new(rotation.X, rotation.Y, rotation.Z);
        if (rotation.W < 0)
            axis = -axis;
        return Trigonometry.TurnToDegrees(
            Trigonometry.ArcTurn(axis.Magnitude.RawValue, FPMath.Abs(rotation.W).RawValue));
    }

    private static FPQuaternion FromAxes(FPVector3 right, FPVector3 up, FPVector3 forward)
    {
        // Four formulas give the same rotation. The one that divides by the largest component loses the least precision.
        var trace = right.X + up.Y + forward.Z;
        if (trace > 0)
        {
            var s = 2 * FPMath.Sqrt(trace + 1);
            return new((up.Z - forward.Y) / s, (forward.X - right.Z) / s, (right.Y - up.X) / s, s / 4);
        }
        if (right.X >= up.Y && right.X >= forward.Z)
        {
            var s = 2 * FPMath.Sqrt(1 + right.X - up.Y - forward.Z);
            return new(s / 4, (up.X + right.Y) / s, (forward.X + right.Z) / s, (up.Z - forward.Y) / s);
        }
        if (up.Y > forward.Z)
        {
            var s = 2 * FPMath.Sqrt(1 + up.Y - right.X - forward.Z);
            return new((up.X + right.Y) / s, s / 4, (forward.Y + up.Z) / s, (forward.X - right.Z) / s);
        }
        else
        {
            var s = 2 * FPMath.Sqrt(1 + forward.Z - right.X - up.Y);
            return new((forward.X + right.Z) / s, (forward.Y + up.Z) / s, s / 4, (right.Y - up.X) / s);
        }
    }
}
