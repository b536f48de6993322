using System.Numerics;
using Thornmaw.Engine;

namespace ZindleTools.Utilities;

/// <summary>What easing needs to know about a kind of value.</summary>
internal interface IValueBlend<TSelf, T> where TSelf : IValueBlend<TSelf, T>
{
    static abstract T Empty { get; }

    static virtual bool HasPaths => true;

    /// <summary>Stays between both ends.</summary>
    static abstract T Clamped(T from, T to, float factor);

    /// <summary>May go past either end.</summary>
    static abstract T Unclamped(T from, T to, float factor);

    static virtual T Straight(T from, T to, float factor) => TSelf.Clamped(from, to, factor);

    static virtual T Bounce(T from, T to, float factor) => TSelf.Unclamped(from, to, factor);

    static virtual T Curve(T from, T to, float factor) => TSelf.Unclamped(from, to, factor);

    /// <summary>Adds a weighted point of a path.</summary>
    static virtual T Add(T sum, T point, float weight) => throw new NotSupportedException();
}

internal readonly struct FloatBlend : IValueBlend<FloatBlend, float>
{
    public static float Empty => 0;
    public static float Clamped(float from, float to, float factor) => Unclamped(from, to, EasingFactor.Clamp(factor));
    public static float Unclamped(float from, float to, float factor) => factor * to + (1 - factor) * from;
    public static float Add(float sum, float point, float weight) => sum + point * weight;
}

internal readonly struct DoubleBlend : IValueBlend<DoubleBlend, double>
{
    public static double Empty => 0;
    public static double Clamped(double from, double to, float factor) => Unclamped(from, to, EasingFactor.Clamp(factor));
    public static double Unclamped(double from, double to, float factor) => factor * to + (1 - factor) * from;
    public static double Add(double sum, double point, float weight) => sum + point * weight;
}

internal readonly struct VectorBlend : IValueBlend<VectorBlend, Vector3>
{
    public static Vector3 Empty => Vector3.Zero;
    public static Vector3 Clamped(Vector3 from, Vector3 to, float factor) => Blend.Lerp(from, to, factor);
    public static Vector3 Unclamped(Vector3 from, Vector3 to, float factor) => Vector3.Lerp(from, to, factor);
    public static Vector3 Bounce(Vector3 from, Vector3 to, float factor) => Clamped(from, to, factor);
    public static Vector3 Add(Vector3 sum, Vector3 point, float weight) => sum + point * weight;
}

internal readonly struct ColorBlend : IValueBlend<ColorBlend, Color>
{
    public static Color Empty => Color.Black;
    public static bool HasPaths => false;
    public static Color Clamped(Color from, Color to, float factor) => Color.Lerp(from, to, factor);
    public static Color Unclamped(Color from, Color to, float factor) => Vector4.Lerp(from.ToVector4(), to.ToVector4(), factor).ToColor();
}

internal readonly struct RotationBlend : IValueBlend<RotationBlend, Quaternion>
{
    public static Quaternion Empty => Quaternion.Identity;
    public static bool HasPaths => false;
    public static Quaternion Clamped(Quaternion from, Quaternion to, float factor) => Rotations.Slerp(from, to, factor);
    public static Quaternion Unclamped(Quaternion from, Quaternion to, float factor) => Rotations.SlerpUnclamped(from, to, factor);
    public static Quaternion Straight(Quaternion from, Quaternion to, float factor) => Rotations.Nlerp(from, to, factor);
    public static Quaternion Bounce(Quaternion from, Quaternion to, float factor) => Clamped(from, to, factor);
    public static Quaternion Curve(Quaternion from, Quaternion to, float factor) => Rotations.NlerpUnclamped(from, to, factor);
}
