using System.Globalization;

namespace Thornmaw.Engine;

/// <summary>Padding or margin at the four sides of a rectangle.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float all) : this(all, all, all, all) { }

    public float Horizontal => Left + Right;
    public float Vertical => Top + Bottom;

    /// <summary>Reads "12" for all sides, "20 12" for left and right, then top and bottom, or "left top right bottom".</summary>
    public static Edges Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var parts = new float[words.Length];
        for (var i = 0; i < words.Length; i++)
            if (!float.TryParse(words[i], NumberStyles.Float, CultureInfo.InvariantCulture, out parts[i]))
                throw new FormatException($"'{words[i]}' is no number");
        return parts switch
        {
            [var all] => new(all),
            [var horizontal, var vertical] => new(horizontal, vertical, horizontal, vertical),
            [var left, var top, var right, var bottom] => new(left, top, right, bottom),
            _ => throw new FormatException($"'{text}' has {parts.Length} numbers in place of 1, 2 or 4"),
        };
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Left} {Top} {Right} {Bottom}");
}
