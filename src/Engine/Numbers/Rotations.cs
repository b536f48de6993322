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
        // In double precision, because the result depends on tiny differences close to straight up and down.
        var (qx, qy, qz, qw) = ((double)rotation.X, (double)rotation.Y, (double)rotation.Z, (double)rotation.W);
        var length = qx * qx + qy * qy + qz * qz + qw * qw;
        var (aheadX, aheadY, aheadZ) = (2 * (qx * qz + qw * qy), 2 * (qy * qz - qw * qx), length - 2 * (qx * qx + qy * qy));
        var level = Math.Sqrt(aheadX * aheadX + aheadZ * aheadZ);
        var x = Math.Atan2(-aheadY, level);
        // Looking straight up or down, yaw and roll are one: all of it counts as yaw.
        if (level < 1e-6 * length)
            return new(Turn(x), Turn(Math.Atan2(-2 * (qx * qz - qw * qy), length - 2 * (qy * qy + qz * qz))), 0);
        return new(Turn(x), Turn(Math.Atan2(aheadX, aheadZ)), Turn(Math.Atan2(2 * (qx * qy + qw * qz), length - 2 * (qx * qx + qz * qz))));

        static float Turn(double radians) => (float)((radians * (180 / Math.PI) + 360) % 360);
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        axis == Vector3.Zero
            ? Quaternion.Identity
            : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * ToRadians);

    /// <summary>Turns forward into a direction; a direction without length leaves everything as it is.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        if (forward.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up ?? Vector3.UnitY, z);
        // Looking along "up" leaves the right-hand side open: any will do.
        if (x.LengthSquared() < 1e-10f)
            x = Vector3.Cross(MathF.Abs(z.Y) > 0.9f ? -Vector3.UnitZ * MathF.Sign(z.Y) : Vector3.UnitY, z);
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
        var turn = Quaternion.Conjugate(a) * b;
        return 2 * ToDegrees * MathF.Atan2(new Vector3(turn.X, turn.Y, turn.Z).Length(), MathF.Abs(turn.W));
    }

    /// <summary>Turns by at most so many degrees.</summary>
    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees)
    {
        var angle = Angle(from, to);
        return angle <= degrees ? to : SlerpUnclamped(from, to, degrees / angle);
    }
}
