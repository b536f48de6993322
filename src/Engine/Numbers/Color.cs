using System.Globalization;
using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Red, green, blue and opacity from 0 to 1, not premultiplied.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White { get; } = new(1, 1, 1);
    public static Color Black { get; } = new(0, 0, 0);
    public static Color Clear { get; } = new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color Lerp(Color from, Color to, float t) =>
        (Color)Vector4.Lerp((Vector4)from, (Vector4)to, Math.Clamp(t, 0, 1));

    public static Color LerpUnclamped(Color from, Color to, float t) => (Color)Vector4.Lerp((Vector4)from, (Vector4)to, t);

    /// <summary>Hue, saturation and brightness, each from 0 to 1.</summary>
    public static Color FromHsv(float hue, float saturation, float value)
    {
        return new(Part(5), Part(3), Part(1));

        float Part(float offset)
        {
            var k = (offset + (hue - MathF.Floor(hue)) * 6) % 6;
            return value - value * saturation * Math.Clamp(MathF.Min(k, 4 - k), 0, 1);
        }
    }

    public (float Hue, float Saturation, float Value) ToHsv()
    {
        var (most, least) = (MathF.Max(R, MathF.Max(G, B)), MathF.Min(R, MathF.Min(G, B)));
        var range = most - least;
        if (range <= 0)
            return (0, 0, most);
        var sixths = most == R ? (G - B) / range : most == G ? 2 + (B - R) / range : 4 + (R - G) / range;
        return ((sixths < 0 ? sixths + 6 : sixths) / 6, range / most, most);
    }

    public static explicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static explicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    /// <summary>Reads "#RRGGBB" or "#RRGGBBAA".</summary>
    public static bool TryParse(string text, out Color color)
    {
        color = White;
        if (text.Length is not (7 or 9) || text[0] != '#')
            return false;
        if (!uint.TryParse(text.AsSpan(1), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits))
            return false;
        if (text.Length == 7)
            bits = bits << 8 | 0xFF;
        color = new((bits >> 24) / 255f, (bits >> 16 & 0xFF) / 255f, (bits >> 8 & 0xFF) / 255f, (bits & 0xFF) / 255f);
        return true;
    }

    public override string ToString() =>
        $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{(A >= 1 ? "" : Byte(A).ToString("X2", CultureInfo.InvariantCulture))}";

    private static int Byte(float part) => (int)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
