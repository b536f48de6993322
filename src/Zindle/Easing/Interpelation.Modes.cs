using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Utilities;

// A method of its own for each mode and kind of value.
public static partial class Interpelation
{
    public static float Lerp(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Lerp);
    public static float SmoothStep(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.SmoothStep);
    public static float Spring(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Spring);
    public static float Sine(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Sine);
    public static float Cubic(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Cubic);
    public static float Back(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Back);
    public static float Elastic(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Elastic);
    public static float Bounce(float from, float to, float time) => Between<float, FloatBlend>(from, to, time, InterpelationType.Bounce);
    public static float LerpUnclamped(float from, float to, float time) => FloatBlend.Unclamped(from, to, time);

    public static double LerpDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Lerp);
    public static double SmoothStepDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.SmoothStep);
    public static double SpringDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Spring);
    public static double SineDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Sine);
    public static double CubicDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Cubic);
    public static double BackDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Back);
    public static double ElasticDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Elastic);
    public static double BounceDouble(double from, double to, float time) => Between<double, DoubleBlend>(from, to, time, InterpelationType.Bounce);
    public static double LerpUnclampedDouble(double from, double to, float time) => DoubleBlend.Unclamped(from, to, time);

    public static Vector3 Lerp(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Lerp);
    public static Vector3 SmoothStep(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.SmoothStep);
    public static Vector3 Spring(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Spring);
    public static Vector3 Sine(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Sine);
    public static Vector3 Cubic(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Cubic);
    public static Vector3 Back(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Back);
    public static Vector3 Elastic(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Elastic);
    public static Vector3 Bounce(Vector3 from, Vector3 to, float time) => Between<Vector3, VectorBlend>(from, to, time, InterpelationType.Bounce);

    public static Color SmoothStep(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.SmoothStep);
    public static Color Spring(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Spring);
    public static Color Sine(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Sine);
    public static Color Cubic(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Cubic);
    public static Color Back(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Back);
    public static Color Elastic(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Elastic);
    public static Color Bounce(Color from, Color to, float time) => Between<Color, ColorBlend>(from, to, time, InterpelationType.Bounce);

    public static Quaternion Slerp(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Slerp);
    public static Quaternion Lerp(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Lerp);
    public static Quaternion SmoothStep(Quaternion from, Quaternion to, float time) =>
        Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.SmoothStep);
    public static Quaternion Spring(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Spring);
    public static Quaternion Sine(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Sine);
    public static Quaternion Cubic(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Cubic);
    public static Quaternion Back(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Back);
    public static Quaternion Elastic(Quaternion from, Quaternion to, float time) =>
        Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Elastic);
    public static Quaternion Bounce(Quaternion from, Quaternion to, float time) => Between<Quaternion, RotationBlend>(from, to, time, InterpelationType.Bounce);

    /// <summary>The curve's value; 0 without a curve.</summary>
    public static float Curve(Curve? curve, float time) => curve?.Evaluate(time) ?? 0;
}
