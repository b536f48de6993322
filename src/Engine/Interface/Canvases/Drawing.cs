using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Converts the engine's values to those of the drawing library, whose y axis points down.</summary>
internal static class Drawing
{
    /// <summary>Maps points, measured from the rectangle's upper left corner, to screen pixels; y points down in both.</summary>
    public static SKMatrix DrawingMatrix(this RectTransform place)
    {
        var (rect, m) = (place.Rect, place.LocalToWorld);
        var (x, y) = (rect.Min.X, rect.Max.Y);
        return new SKMatrix(
            m.M11, -m.M21, m.M11 * x + m.M21 * y + m.M41,
            -m.M12, m.M22, Devices.ScreenSize.Y - (m.M12 * x + m.M22 * y + m.M42),
            0, 0, 1);
    }

    public static SKColor ToSkia(this Color color) => new(Part(color.R), Part(color.G), Part(color.B), Part(color.A));

    public static SKColor ToSkia(this Color color, Color tint) => (color * tint).ToSkia();

    public static Color Fade(this Color color, float alpha) => color with { A = color.A * alpha };

    private static byte Part(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
