using System.Globalization;
using Thornmaw.Engine;

namespace Corvane.Colors;

/// <summary>The house colours, and the reader for colours written as text.</summary>
public static class Colors
{
    public static Color BorderColor { get; } = HexToColor("#616161");

    public static Color ContainerColor { get; } = HexToColor("#212121");

    /// <summary>Reads RRGGBB or RRGGBBAA, with or without "#" or "0x".</summary>
    public static Color HexToColor(string text)
    {
        var digits = text.Replace("0x", "").Replace("#", "");
        if (digits.Length < 6)
            throw new ArgumentException($"'{text}' is no colour: six or eight digits are needed.", nameof(text));
        return new(Part(0), Part(2), Part(4), digits.Length == 8 ? Part(6) : 1);

        float Part(int start) =>
            byte.Parse(digits.AsSpan(start, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture) / 255f;
    }
}
