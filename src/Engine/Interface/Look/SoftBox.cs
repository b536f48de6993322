using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>
/// Shadows and glows. Blurring is slow, so each blurred corner is painted once and stretched to any size.
/// </summary>
internal static class SoftBox
{
    private static readonly Dictionary<(int Radius, int Blur), SKImage> Known = [];

    public static void Draw(SKCanvas canvas, SKRect box, float radius, float blur, Color color)
    {
        if (color.A <= 0) return;
        var soft = Math.Clamp((int)MathF.Round(blur), 1, 64);
        var round = Math.Clamp((int)MathF.Round(Math.Min(radius, Math.Min(box.Width, box.Height) / 2)), 0, 128);
        var image = Known.TryGetValue((round, soft), out var known) ? known : Known[(round, soft)] = Paint(round, soft);
        var reach = soft * 2;
        box.Inflate(reach, reach);
        var corner = round + reach * 2;
        using var paint = new SKPaint { Color = color.ToSkia(), IsAntialias = true };
        if (box.Width < corner * 2 + 1 || box.Height < corner * 2 + 1)
        {
            canvas.DrawImage(image, box, new SKSamplingOptions(SKFilterMode.Linear), paint);
            return;
        }
        canvas.DrawImageNinePatch(image, new SKRectI(corner, corner, corner + 1, corner + 1), box, SKFilterMode.Linear, paint);
    }

    private static SKImage Paint(int radius, int blur)
    {
        var reach = blur * 2;
        var size = (radius + reach * 2) * 2 + 1;
        using var surface = SKSurface.Create(new SKImageInfo(size, size, SKColorType.Alpha8));
        using var paint = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur * 0.75f) };
        surface.Canvas.DrawRoundRect(new SKRect(reach, reach, size - reach, size - reach), radius, radius, paint);
        return surface.Snapshot();
    }
}
