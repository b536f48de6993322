using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Utilities;

/// <summary>
/// Moves numbers, vectors, colours and rotations from a start to an end, as time runs from 0 to 1. The forms that take an array go
/// from its first to its second point, or along all of them in the Bezier mode.
/// </summary>
public static partial class Interpelation
{
    public static float Interpelate(float from, float to, float time, InterpelationType type, Curve? curve = null) =>
        Between<float, FloatBlend>(from, to, time, type, curve);

    public static double InterpelateDouble(double from, double to, float time, InterpelationType type, Curve? curve = null) =>
        Between<double, DoubleBlend>(from, to, time, type, curve);

    public static Vector3 Interpelate(Vector3 from, Vector3 to, float time, InterpelationType type, Curve? curve = null) =>
        Between<Vector3, VectorBlend>(from, to, time, type, curve);

    public static Color Interpelate(Color from, Color to, float time, InterpelationType type, Curve? curve = null) =>
        Between<Color, ColorBlend>(from, to, time, type, curve);

    public static Quaternion Interpelate(Quaternion from, Quaternion to, float time, InterpelationType type, Curve? curve = null) =>
        Between<Quaternion, RotationBlend>(from, to, time, type, curve);

    public static float Interpelate(float[]? points, float time, InterpelationType type, Curve? curve = null) =>
        Along<float, FloatBlend>(points, time, type, curve);

    public static double InterpelateDouble(double[]? points, float time, InterpelationType type, Curve? curve = null) =>
        Along<double, DoubleBlend>(points, time, type, curve);

    public static Vector3 Interpelate(Vector3[]? points, float time, InterpelationType type, Curve? curve = null) =>
        Along<Vector3, VectorBlend>(points, time, type, curve);

    public static Color Interpelate(Color[]? gradientPoints, float time, InterpelationType type, Curve? curve = null) =>
        Along<Color, ColorBlend>(gradientPoints, time, type, curve);

    public static Quaternion Interpelate(Quaternion[]? points, float time, InterpelationType type, Curve? curve = null) =>
        Along<Quaternion, RotationBlend>(points, time, type, curve);

    /// <summary>
    /// Follows a rotation that may itself keep turning, and arrives after about <paramref name="smoothTime"/> seconds. The caller
    /// keeps both velocities.
    /// </summary>
    public static Quaternion SmoothDamp(
        Quaternion current, Quaternion to, ref Vector3 forwardVelocity, ref Vector3 upVelocity,
        float smoothTime, float maxSpeed = float.PositiveInfinity, float? deltaTime = null)
    {
        var forward = Damp(Vector3.UnitZ, ref forwardVelocity);
        var up = Damp(Vector3.UnitY, ref upVelocity);
        return Rotations.Look(forward, up);

        Vector3 Damp(Vector3 axis, ref Vector3 velocity) => Blend.SmoothDamp(
            Vector3.Transform(axis, current), Vector3.Transform(axis, to), ref velocity, smoothTime, maxSpeed, deltaTime);
    }

    private static T Along<T, TBlend>(T[]? points, float time, InterpelationType type, Curve? curve) where TBlend : IValueBlend<TBlend, T>
    {
        if (points is null)
            return TBlend.Empty;
        if (type == InterpelationType.Bezier && TBlend.HasPaths)
            return Path<T, TBlend>(points, time);
        var from = points.Length > 0 ? points[0] : TBlend.Empty;
        return Between<T, TBlend>(from, points.Length > 1 ? points[1] : from, time, type, curve);
    }

    private static T Between<T, TBlend>(T from, T to, float time, InterpelationType type, Curve? curve = null)
        where TBlend : IValueBlend<TBlend, T> => type switch
        {
            InterpelationType.Lerp => TBlend.Straight(from, to, time),
            InterpelationType.Slerp => TBlend.Clamped(from, to, time),
            InterpelationType.SmoothStep => TBlend.Clamped(from, to, EasingFactor.SmoothStep(time)),
            InterpelationType.Bezier when TBlend.HasPaths => TBlend.Unclamped(from, to, time),
            InterpelationType.Spring => TBlend.Unclamped(from, to, EasingFactor.Spring(time)),
            InterpelationType.Sine => TBlend.Clamped(from, to, EasingFactor.Sine(time)),
            InterpelationType.Cubic => TBlend.Clamped(from, to, EasingFactor.Cubic(time)),
            InterpelationType.Back => TBlend.Unclamped(from, to, EasingFactor.Back(time)),
            InterpelationType.Elastic => TBlend.Unclamped(from, to, EasingFactor.Elastic(time)),
            InterpelationType.Bounce => TBlend.Bounce(from, to, EasingFactor.Bounce(time)),
            InterpelationType.AnimationCurve => TBlend.Curve(from, to, Curve(curve, time)),
            _ => throw new ArgumentOutOfRangeException(nameof(type), $"This specific Type [{type}] is not supported"),
        };
}
