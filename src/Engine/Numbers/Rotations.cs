using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Rotations by angles and directions. Positive angles turn clockwise when one looks along the axis towards the origin,
/// so a yaw of 90 degrees turns forward into right.
/// </summary>
public static class Rotations
{
    private const float ToRadians = MathF.PI / 180;
    private const float ToDegrees = 180 / MathF.PI;

    /// <summary>Degrees around z first, then x, then y.</summary>
    public static Quaternion Euler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * ToRadians, x * ToRadians, z * ToRadians);

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>The angles that <see cref="Euler(Vector3)"/> takes, each from 0 up to 360.</summary>
    public static Vector3 ToEuler(this Quaternion rotation)
    {
        var q = Quaternion.Normalize(rotation);
        var sine = 2 * (q.W * q.X - q.Y * q.Z);
        float x, y, z;
        if (MathF.Abs(sine) > 0.99999f)
        {
            // Looking straight up or down, yaw and roll are one: all of it counts as yaw.
            x = MathF.CopySign(MathF.PI / 2, sine);
            y = MathF.Atan2(-2 * (q.X * q.Z - q.W * q.Y), 1 - 2 * (q.Y * q.Y + q.Z * q.Z));
            z = 0;
        }
        else
        {
            x = MathF.Asin(sine);
            y = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Turn(x), Turn(y), Turn(z));

        static float Turn(float radians)
        {
            var degrees = radians * ToDegrees;
            return degrees < 0 ? (degrees + 360) % 360 : degrees;
        }
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        axis == Vector3.Zero
            ? Quaternion.Identity
            : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * ToRadians);

    /// <summary>Turns forward into a direction; a direction without length leaves everything as it is.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        if (forward.LengthSquared() < 1e-12f) return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up ?? Vector3.UnitY, z);
        // Looking along "up" leaves the right-hand side open: any will do.
        if (x.LengthSquared() < 1e-10f) x = Vector3.Cross(MathF.Abs(z.Y) > 0.9f ? -Vector3.UnitZ * MathF.Sign(z.Y) : Vector3.UnitY, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new(
            x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1)));
    }

    /// <summary>Blends along the straight line, the short way round; faster than <see cref="Slerp"/>, not quite even.</summary>
    public static Quaternion Nlerp(Quaternion from, Quaternion to, float t) => NlerpUnclamped(from, to, Math.Clamp(t, 0, 1));

    public static Quaternion NlerpUnclamped(Quaternion from, Quaternion to, float t) => Quaternion.Lerp(from, to, t);

    public static Quaternion Slerp(Quaternion from, Quaternion to, float t) => SlerpUnclamped(from, to, Math.Clamp(t, 0, 1));

    public static Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t) => Quaternion.Slerp(from, to, t);

    /// <summary>Degrees between two rotations, 0 to 180.</summary>
    public static float Angle(Quaternion a, Quaternion b)
    {
        var dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 * ToDegrees;
    }

    /// <summary>Turns by at most so many degrees.</summary>
    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees)
    {
        var angle = Angle(from, to);
        return angle == 0 ? to : SlerpUnclamped(from, to, MathF.Min(1, degrees / angle));
    }
}
