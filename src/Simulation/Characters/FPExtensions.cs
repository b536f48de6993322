using Thornmaw.Lockstep;

namespace Brakka.Helpers;

/// <summary>Conversions, steps and angles for the ground plane of the match and for the 3D space above it.</summary>
public static class FPExtensions
{
    public static FPVector2 To2D(this FPVector3 v) => new(v.X, v.Z);

    public static FPVector3 To3D(this FPVector2 v, FP y) => new(v.X, y, v.Y);

    /// <summary>The rotation, in radians, of something that faces along the vector; what lies right of forward is negative.</summary>
    public static FP ToYAngle(this FPVector2 v)
    {
        var angle = FPVector2.Angle(FPVector2.Up, v) * FP.Deg2Rad;
        return v.X > 0 ? -angle : angle;
    }

    public static FP ToYAngle(this FPVector3 v) => v.To2D().ToYAngle();

    public static FPVector3 YAngleToFPVector3(this FP radians) => MathHelper.DirectionFromRotation(radians).To3D(0);

    public static FPQuaternion YAngleToFPQuaternion(this FP radians) => FPQuaternion.Euler(0, -radians * FP.Rad2Deg, 0);

    /// <summary>One step towards the target and never past it; a negative step leads away from it.</summary>
    public static FP MoveTowards(FP current, FP target, FP maxDelta)
    {
        var way = target - current;
        if (maxDelta > 0 && FPMath.Abs(way) <= maxDelta)
            return target;
        return current + FPMath.Sign(way) * maxDelta;
    }

    /// <summary>One step along the straight line to the target and never past it.</summary>
    public static FPVector3 MoveTowards(FPVector3 current, FPVector3 target, FP maxDelta) =>
        current + FPVector3.ClampMagnitude(target - current, maxDelta);

    public static FPVector3 SmoothStep(FPVector3 min, FPVector3 max, FP time) =>
        new(FPMath.SmoothStep(min.X, max.X, time), FPMath.SmoothStep(min.Y, max.Y, time), FPMath.SmoothStep(min.Z, max.Z, time));

    /// <summary>The value within both bounds. If these are crossed, values below min give min, and all others max.</summary>
    public static T Clamp<T>(T val, T min, T max) where T : IComparable<T>
    {
        if (val.CompareTo(min) < 0)
            return min;
        return val.CompareTo(max) <= 0 ? val : max;
    }
}
