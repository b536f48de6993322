using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Draws characters that have been laid out: all shadows, then all outlines, then the letters.</summary>
internal sealed class TextPainter(SKCanvas canvas, TextStyle style, Color tint, float outline, TextGradient? gradient)
{
    private enum Pass
    {
        Shadow,
        Outline,
        Letters,
    }

    /// <param name="area">What a gradient spans.</param>
    /// <param name="scale">Pixels for one unit, for icons between the letters.</param>
    /// <param name="movedBy">How a character was moved out of its place, for texts in which some were.</param>
    public void Draw(List<TextCharacter> characters, SKRect area, float scale, Func<int, SKMatrix>? movedBy = null)
    {
        if (style.ShadowColor.A > 0)
            Draw(characters, area, Pass.Shadow, movedBy);
        if (outline > 0)
            Draw(characters, area, Pass.Outline, movedBy);
        Draw(characters, area, Pass.Letters, movedBy);
        foreach (var character in characters)
            if (character.Icon is not null)
                Icon(character, scale);
    }

    private void Draw(List<TextCharacter> characters, SKRect area, Pass pass, Func<int, SKMatrix>? movedBy)
    {
        if (movedBy is null)
        {
            Draw(characters, area, pass);
            return;
        }
        for (var i = 0; i < characters.Count; i++)
        {
            canvas.Save();
            canvas.Concat(movedBy(i));
            Draw(characters.GetRange(i, 1), area, pass);
            canvas.Restore();
        }
    }

    private void Draw(List<TextCharacter> characters, SKRect area, Pass pass)
    {
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        for (var start = 0; start < characters.Count;)
        {
            var first = characters[start];
            var end = start + 1;
            while (end < characters.Count && IsSameRun(first, characters[end]))
                end++;
            using var blob = Blob(characters, start, end);
            start = end;
            if (blob is null)
                continue;
            var shift = pass == Pass.Shadow ? style.Shadow * first.Size : Vector2.Zero;
            if (pass == Pass.Letters)
            {
                Fill(paint, first, area);
            }
            else
            {
                paint.Color = (pass == Pass.Shadow ? style.ShadowColor : style.OutlineColor).Fade(tint.A).ToSkia();
                paint.Style = outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
                paint.StrokeWidth = first.Size * outline;
            }
            canvas.DrawText(blob, shift.X, shift.Y, paint);
        }
    }

    private static bool IsSameRun(in TextCharacter a, in TextCharacter b) =>
        a.Icon is null && b.Icon is null && a.Letter.Face == b.Letter.Face && a.Size == b.Size && a.Color == b.Color && a.Line == b.Line;

    private static SKTextBlob? Blob(List<TextCharacter> characters, int start, int end)
    {
        if (characters[start].Letter.Face is not { } face)
            return null;
        var glyphs = new ushort[end - start];
        var places = new SKPoint[end - start];
        for (var i = start; i < end; i++)
        {
            glyphs[i - start] = characters[i].Letter.Glyph;
            places[i - start] = new(characters[i].X, characters[i].Baseline);
        }
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(glyphs, face.At(characters[start].Size), places);
        return builder.Build();
    }

    private void Fill(SKPaint paint, TextCharacter run, SKRect area)
    {
        paint.Shader = null;
        paint.Color = SKColors.White;
        if (run.Color is { } own)
        {
            paint.Color = own.ToSkia(tint);
        }
        else if (gradient is { } corners)
        {
            paint.Shader = Corners(corners, area);
        }
        else if (style.Top == style.Bottom)
        {
            paint.Color = style.Top.ToSkia(tint);
        }
        else
        {
            // From the top of capitals to the base line, so that every line has the whole range.
            paint.Shader = SKShader.CreateLinearGradient(new(0, run.Baseline - run.Size * 0.72f), new(0, run.Baseline),
                [style.Top.ToSkia(tint), style.Bottom.ToSkia(tint)], null, SKShaderTileMode.Clamp);
        }
    }

    // A small picture of the blended corners, stretched: its outer pixels have their centres on the edges of the text.
    private SKShader Corners(TextGradient corners, SKRect area)
    {
        const int steps = 24;
        using var pixels = new SKBitmap(steps + 1, steps + 1);
        for (var y = 0; y <= steps; y++)
        {
            var left = Color.Lerp(corners.TopLeft, corners.BottomLeft, (float)y / steps);
            var right = Color.Lerp(corners.TopRight, corners.BottomRight, (float)y / steps);
            for (var x = 0; x <= steps; x++)
                pixels.SetPixel(x, y, Color.Lerp(left, right, (float)x / steps).ToSkia(tint));
        }
        using var image = SKImage.FromBitmap(pixels);
        var place = SKMatrix.CreateTranslation(area.Left, area.Top)
            .PreConcat(SKMatrix.CreateScale(area.Width / steps, area.Height / steps))
            .PreConcat(SKMatrix.CreateTranslation(-0.5f, -0.5f));
        return image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), place);
    }

    private void Icon(TextCharacter character, float scale)
    {
        var size = character.Size;
        var place = SKRect.Create(character.X, character.Baseline - size * 0.86f, size, size);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha(tint.ToSkia().Alpha) };
        canvas.DrawImage(character.Icon!.ImageFor(size * scale), place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
    }
}
