using System.Numerics;

namespace ZindleTools.Utilities;

// Paths that run from their first to their last point and are pulled towards those between.
public static partial class Interpelation
{
    public static float Bezier(float[]? points, float time) => Path<float, FloatBlend>(points, time);
    public static double BezierDouble(double[]? points, float time) => Path<double, DoubleBlend>(points, time);
    public static Vector3 Bezier(Vector3[]? points, float time) => Path<Vector3, VectorBlend>(points, time);

    /// <summary>Rotations have no such path.</summary>
    public static Quaternion Bezier(Quaternion[]? points, float time) => throw new NotSupportedException();

    public static float BezierPoint(float start, float end, float lerp) =>
        Path<float, FloatBlend>([start, end], lerp);

    public static float BezierPoint(float start, float mid, float end, float lerp) =>
        Path<float, FloatBlend>([start, mid, end], lerp);

    public static float BezierPoint(float start, float midA, float midB, float end, float lerp) =>
        Path<float, FloatBlend>([start, midA, midB, end], lerp);

    public static float BezierPoint(float start, float midA, float midB, float midC, float end, float lerp) =>
        Path<float, FloatBlend>([start, midA, midB, midC, end], lerp);

    public static double BezierPointDouble(double start, double end, float lerp) =>
        Path<double, DoubleBlend>([start, end], lerp);

    public static double BezierPointDouble(double start, double mid, double end, float lerp) =>
        Path<double, DoubleBlend>([start, mid, end], lerp);

    public static double BezierPointDouble(double start, double midA, double midB, double end, float lerp) =>
        Path<double, DoubleBlend>([start, midA, midB, end], lerp);

    public static double BezierPointDouble(double start, double midA, double midB, double midC, double end, float lerp) =>
        Path<double, DoubleBlend>([start, midA, midB, midC, end], lerp);

    public static Vector3 BezierPoint(Vector3 start, Vector3 end, float lerp) =>
        Path<Vector3, VectorBlend>([start, end], lerp);

    public static Vector3 BezierPoint(Vector3 start, Vector3 mid, Vector3 end, float lerp) =>
        Path<Vector3, VectorBlend>([start, mid, end], lerp);

    public static Vector3 BezierPoint(Vector3 start, Vector3 midA, Vector3 midB, Vector3 end, float lerp) =>
        Path<Vector3, VectorBlend>([start, midA, midB, end], lerp);

    public static Vector3 BezierPoint(Vector3 start, Vector3 midA, Vector3 midB, Vector3 midC, Vector3 end, float lerp) =>
        Path<Vector3, VectorBlend>([start, midA, midB, midC, end], lerp);

    /// <summary>
    /// The binomial coefficient that weights a point of a path: "<paramref name="choose"/> out of <paramref name="size"/> - 1",
    /// or 0 when the number grows too large.
    /// </summary>
    public static int BinomialCoefficient(int size, int choose)
    {
        var n = size - 1;
        var result = 1;
        for (int i = 1, last = Math.Min(choose, n - choose); i <= last; i++, n--)
        {
            var quotient = result / i;
            if (quotient > short.MaxValue)
                return 0;
            result = quotient * n + result % i * n / i;
        }
        return result;
    }

    private static T Path<T, TBlend>(ReadOnlySpan<T> points, float time) where TBlend : IValueBlend<TBlend, T>
    {
        // A straight line goes on beyond its ends; a bent one doesn't.
        if (points.Length == 2)
            return TBlend.Unclamped(points[0], points[1], time);
        var t = EasingFactor.Clamp(time);
        var sum = TBlend.Empty;
        for (var i = 0; i < points.Length; i++)
        {
            var weight = BinomialCoefficient(points.Length, i) * MathF.Pow(t, i) * MathF.Pow(1 - t, points.Length - 1 - i);
            sum = TBlend.Add(sum, points[i], weight);
        }
        return sum;
    }
}
