using System.Globalization;

namespace Thornmaw.Engine;

/// <summary>A point that a curve runs through, and how steeply it comes in and goes out.</summary>
public readonly record struct CurveKey(float Time, float Value, float InSlope, float OutSlope);

/// <summary>
/// A value that changes over time, drawn through a few keys. Before its first and after its last key it keeps their value.
/// Files write keys as time, value and, where it matters, slope: "0 0, 0.4 1, 1 0.8 0". Without slopes the curve runs
/// smoothly and never beyond its keys; two keys make a straight line.
/// </summary>
public sealed class Curve
{
    private readonly CurveKey[] _keys;

    public Curve(params IEnumerable<CurveKey> keys) => _keys = [.. keys.OrderBy(key => key.Time)];

    public IReadOnlyList<CurveKey> Keys => _keys;

    /// <summary>Time of the last key.</summary>
    public float End => _keys.Length == 0 ? 0 : _keys[^1].Time;

    public static Curve Linear(float fromTime, float from, float toTime, float to) => Through([(fromTime, from), (toTime, to)]);

    /// <summary>A curve with zero slope at both ends.</summary>
    public static Curve EaseInOut(float fromTime, float from, float toTime, float to) =>
        new(new CurveKey(fromTime, from, 0, 0), new CurveKey(toTime, to, 0, 0));

    /// <summary>A smooth curve through keys, with automatic tangents.</summary>
    public static Curve Through(params IEnumerable<(float Time, float Value)> points)
    {
        var sorted = points.OrderBy(point => point.Time).ToArray();
        return new(sorted.Select((point, i) =>
        {
            var slope = SlopeAt(sorted, i);
            return new CurveKey(point.Time, point.Value, slope, slope);
        }));
    }

    public float Evaluate(float time)
    {
        if (_keys.Length == 0)
            return 0;
        if (!(time > _keys[0].Time))
            return _keys[0].Value;
        if (time >= _keys[^1].Time)
            return _keys[^1].Value;
        var next = 1;
        while (_keys[next].Time <= time)
            next++;
        var (from, to) = (_keys[next - 1], _keys[next]);
        var span = to.Time - from.Time;
        var t = (time - from.Time) / span;
        var (t2, t3) = (t * t, t * t * t);
        return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * span * from.OutSlope
            + (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * span * to.InSlope;
    }

    /// <exception cref="FormatException">The text is no curve; the message says what is wrong.</exception>
    public static Curve Parse(string text)
    {
        var keys = text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(Numbers).ToArray();
        var points = keys.Select(key => (Time: key[0], Value: key[1])).ToArray();
        for (var i = 1; i < points.Length; i++)
            if (!(points[i].Time > points[i - 1].Time))
                throw new FormatException($"'{text}' is no curve: the times of its keys must grow");
        return new(keys.Select((key, i) => key.Length switch
        {
            2 => new CurveKey(key[0], key[1], SlopeAt(points, i), SlopeAt(points, i)),
            3 => new CurveKey(key[0], key[1], key[2], key[2]),
            _ => new CurveKey(key[0], key[1], key[2], key[3]),
        }));
    }

    public override string ToString() => string.Join(", ", _keys.Select(key =>
        FormattableString.Invariant($"{key.Time} {key.Value} {key.InSlope}")
        + (key.OutSlope == key.InSlope ? "" : FormattableString.Invariant($" {key.OutSlope}"))));

    // A peak or a valley gets no slope, and no slope is steep enough to carry the curve past a key.
    private static float SlopeAt((float Time, float Value)[] points, int i)
    {
        if (points.Length < 2)
            return 0;
        if (i == 0)
            return Chord(points, 0);
        if (i == points.Length - 1)
            return Chord(points, i - 1);
        var (before, after) = (Chord(points, i - 1), Chord(points, i));
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }

    private static float Chord((float Time, float Value)[] points, int i) =>
        (points[i + 1].Value - points[i].Value) / (points[i + 1].Time - points[i].Time);

    private static float[] Numbers(string key)
    {
        var parts = key.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        if (parts.Length is < 2 or > 4)
            throw new FormatException($"'{key}' is no key of a curve: write its time, value and slope");
        for (var i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]))
                throw new FormatException($"'{parts[i]}' in a curve is no number");
        return numbers;
    }
}
