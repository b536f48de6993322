using System.Globalization;

namespace Thornmaw.Engine;

public enum GradientMode
{
    /// <summary>Colours blend from one key to the next.</summary>
    Blend = 0,

    /// <summary>Each key holds from the one before it up to its own time.</summary>
    Fixed = 1,
}

public readonly record struct GradientColorKey(Color Color, float Time);

public readonly record struct GradientAlphaKey(float Alpha, float Time);

/// <summary>
/// A colour that changes from 0 to 1, with keys for the colour and others for its opacity. Files write "0 #FF8800, 1 #FFFFFF00";
/// opacity keys of their own follow after a semicolon, and the word "fixed" in front keeps keys from blending.
/// </summary>
public sealed class Gradient
{
    private readonly GradientColorKey[] _colorKeys;
    private readonly GradientAlphaKey[] _alphaKeys;

    public Gradient(IEnumerable<GradientColorKey> colorKeys, IEnumerable<GradientAlphaKey> alphaKeys, GradientMode mode = GradientMode.Blend)
    {
        _colorKeys = [.. colorKeys.OrderBy(key => key.Time)];
        _alphaKeys = [.. alphaKeys.OrderBy(key => key.Time)];
        Mode = mode;
    }

    public GradientMode Mode { get; }

    public IReadOnlyList<GradientColorKey> ColorKeys => _colorKeys;

    public IReadOnlyList<GradientAlphaKey> AlphaKeys => _alphaKeys;

    public Color Evaluate(float time)
    {
        var color = Color.White;
        if (_colorKeys.Length > 0)
        {
            var next = 0;
            while (next < _colorKeys.Length - 1 && _colorKeys[next].Time < time)
                next++;
            var (from, to) = (_colorKeys[Math.Max(next - 1, 0)], _colorKeys[next]);
            color = Color.Lerp(from.Color, to.Color, Part(from.Time, to.Time, time));
        }
        var alpha = 1f;
        if (_alphaKeys.Length > 0)
        {
            var next = 0;
            while (next < _alphaKeys.Length - 1 && _alphaKeys[next].Time < time)
                next++;
            var (from, to) = (_alphaKeys[Math.Max(next - 1, 0)], _alphaKeys[next]);
            alpha = float.Lerp(from.Alpha, to.Alpha, Part(from.Time, to.Time, time));
        }
        return color.WithAlpha(alpha);
    }

    /// <exception cref="FormatException">The text is no gradient; the message says what is wrong.</exception>
    public static Gradient Parse(string text)
    {
        var body = text.Trim();
        var isFixed = body.StartsWith("fixed ", StringComparison.OrdinalIgnoreCase);
        if (isFixed)
            body = body[6..];
        var halves = body.Split(';');
        if (halves.Length > 2)
            throw new FormatException($"'{text}' is no gradient: it has more than one semicolon");
        var colors = Keys(halves[0]).Select(key => Color.TryParse(key.Value, out var color)
            ? new GradientColorKey(color, key.Time)
            : throw new FormatException($"'{key.Value}' in a gradient is no colour like #RRGGBB or #RRGGBBAA")).ToArray();
        var alphas = halves.Length == 1
            ? colors.Select(key => new GradientAlphaKey(key.Color.A, key.Time))
            : Keys(halves[1]).Select(key => new GradientAlphaKey(Number(key.Value), key.Time));
        return new(colors, alphas, isFixed ? GradientMode.Fixed : GradientMode.Blend);
    }

    public override string ToString() =>
        (Mode == GradientMode.Fixed ? "fixed " : "")
        + string.Join(", ", _colorKeys.Select(key => string.Create(CultureInfo.InvariantCulture, $"{key.Time} {key.Color.WithAlpha(1)}")))
        + "; " + string.Join(", ", _alphaKeys.Select(key => string.Create(CultureInfo.InvariantCulture, $"{key.Time} {key.Alpha}")));

    private float Part(float from, float to, float time) =>
        Mode == GradientMode.Fixed || to <= from ? 1 : Math.Clamp((time - from) / (to - from), 0, 1);

    private static IEnumerable<(float Time, string Value)> Keys(string text) =>
        text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(key =>
            key.Split(' ', StringSplitOptions.RemoveEmptyEntries) is [var time, var value]
                ? (Number(time), value)
                : throw new FormatException($"'{key}' is no key of a gradient: write its time and value"));

    private static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw new FormatException($"'{text}' in a gradient is no number");
}
