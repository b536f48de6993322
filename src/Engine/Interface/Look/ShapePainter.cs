using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Draws the shapes of the theme.</summary>
internal static class ShapePainter
{
    public static void Draw(SKCanvas canvas, Vector2 size, in ShapeLook look, Color tint)
    {
        var box = SKRect.Create(size.X, size.Y);
        box.Inflate(look.Grow, look.Grow);
        if (box.Width <= 0 || box.Height <= 0)
            return;
        if (look.Slant != 0)
        {
            canvas.Save();
            canvas.Translate(size.Y / 2 * look.Slant, 0);
            canvas.Skew(-look.Slant, 0);
        }
        var radius = Math.Min(look.Radius, Math.Min(box.Width, box.Height) / 2);
        if (look.Shadow.A > 0)
        {
            var shadow = box;
            shadow.Offset(0, look.ShadowDrop);
            SoftBox.Draw(canvas, shadow, radius, look.ShadowBlur, look.Shadow.Fade(tint.A));
        }
        if (look.Glow.A > 0)
            SoftBox.Draw(canvas, box, radius, look.GlowBlur, look.Glow.Fade(tint.A));

        using var paint = new SKPaint { IsAntialias = true };
        if (look.Lip > 0)
        {
            paint.Color = look.LipColor.ToSkia(tint);
            canvas.DrawRoundRect(box, radius, radius, paint);
            box.Bottom -= look.Lip;
        }
        if (look.FillTop.A > 0 || look.FillBottom.A > 0)
        {
            Gradient(paint, box, look.FillTop, look.FillBottom, tint);
            canvas.DrawRoundRect(box, radius, radius, paint);
        }
        if (look.Gloss.A > 0)
        {
            // The light fades out on the way down, so that only the upper edge seems to catch it.
            var inset = look.EdgeWidth + 1;
            var inner = box;
            inner.Inflate(-inset, -inset);
            Gradient(paint, new SKRect(0, inner.Top, 0, inner.Top + Math.Min(inner.Height, radius + 8)), look.Gloss, look.Gloss.WithAlpha(0), tint);
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = 2;
            canvas.DrawRoundRect(inner, Math.Max(0, radius - inset), Math.Max(0, radius - inset), paint);
        }
        if (look.EdgeWidth > 0 && (look.EdgeTop.A > 0 || look.EdgeBottom.A > 0))
        {
            Gradient(paint, box, look.EdgeTop, look.EdgeBottom, tint);
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = look.EdgeWidth;
            var half = look.EdgeWidth / 2;
            box.Inflate(-half, -half);
            canvas.DrawRoundRect(box, Math.Max(0, radius - half), Math.Max(0, radius - half), paint);
        }
        if (look.Slant != 0)
            canvas.Restore();
    }

    private static void Gradient(SKPaint paint, SKRect box, Color top, Color bottom, Color tint)
    {
        paint.Shader = null;
        if (top == bottom)
        {
            paint.Color = top.ToSkia(tint);
            return;
        }
        paint.Color = SKColors.White;
        paint.Shader = SKShader.CreateLinearGradient(new(0, box.Top), new(0, box.Bottom),
            [top.ToSkia(tint), bottom.ToSkia(tint)], null, SKShaderTileMode.Clamp);
    }
}
