using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>
/// Shadows and glows. Blurring is slow, so each blurred corner is painted once and stretched to any size.
/// </summary>
internal static class SoftBox
{
    // A width and height of 0 stand for the picture that is stretched to any size.
    private static readonly Dictionary<(int Radius, int Blur, int Width, int Height), SKImage> Known = [];

    public static void Draw(SKCanvas canvas, SKRect box, float radius, float blur, Color color)
    {
        if (color.A <= 0)
            return;
        var soft = Math.Clamp((int)MathF.Round(blur), 1, 64);
        var round = Math.Clamp((int)MathF.Round(Math.Min(radius, Math.Min(box.Width, box.Height) / 2)), 0, 128);
        var reach = soft * 2;
        var corner = round + reach * 2;
        var stretches = box.Width + reach * 2 > corner * 2 && box.Height + reach * 2 > corner * 2;
        var size = stretches ? (0, 0) : ((int)MathF.Ceiling(box.Width), (int)MathF.Ceiling(box.Height));
        var key = (round, soft, size.Item1, size.Item2);
        if (!Known.TryGetValue(key, out var image))
            Known[key] = image = Paint(key, reach);
        box.Inflate(reach, reach);
        using var paint = new SKPaint { Color = color.ToSkia(), IsAntialias = true };
        if (stretches)
            canvas.DrawImageNinePatch(image, new SKRectI(corner, corner, corner + 1, corner + 1), box, SKFilterMode.Linear, paint);
        else
            canvas.DrawImage(image, box, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    private static SKImage Paint((int Radius, int Blur, int Width, int Height) look, int reach)
    {
        var smallest = (look.Radius + reach) * 2 + 1;
        var (width, height) = look.Width == 0 ? (smallest, smallest) : (look.Width, look.Height);
        using var surface = SKSurface.Create(new SKImageInfo(width + reach * 2, height + reach * 2, SKColorType.Alpha8));
        using var paint = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, look.Blur * 0.75f) };
        surface.Canvas.DrawRoundRect(SKRect.Create(reach, reach, width, height), look.Radius, look.Radius, paint);
        return surface.Snapshot();
    }
}
