using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Where a <see cref="Glow"/> has its full colour.</summary>
public enum GlowOrigin
{
    Center,
    Left,
    Right,
    Top,
    Bottom,

    /// <summary>All around, with a clear middle: a vignette.</summary>
    Rim,
}

/// <summary>A colour that fades to nothing across its rectangle: the light behind a picture, the shade behind a caption.</summary>
public sealed class Glow : Graphic
{
    public Glow() => RayTarget = false;

    [Stored]
    public GlowOrigin From
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>How far the colour reaches, as a fraction of the way from its origin to the far side.</summary>
    [Stored]
    public float Reach
    {
        get;
        set => Change(ref field, value);
    } = 1;

    /// <summary>Corner radius.</summary>
    [Stored]
    public float Radius
    {
        get;
        set => Change(ref field, value);
    }

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        // Eased at both ends: a straight ramp ends in a visible line.
        SKColor[] colors = [color.ToSkia(), color.Fade(0.84f).ToSkia(), color.Fade(0.5f).ToSkia(), color.Fade(0.16f).ToSkia(), color.Fade(0).ToSkia()];
        using var shader = From switch
        {
            GlowOrigin.Left => Linear(new(0, 0), new(size.X * Reach, 0)),
            GlowOrigin.Right => Linear(new(size.X, 0), new(size.X * (1 - Reach), 0)),
            GlowOrigin.Top => Linear(new(0, 0), new(0, size.Y * Reach)),
            GlowOrigin.Bottom => Linear(new(0, size.Y), new(0, size.Y * (1 - Reach))),
            GlowOrigin.Rim => Radial([.. Enumerable.Reverse(colors)], MathF.Sqrt(2), 1 - Reach),
            _ => Radial(colors, Reach, 0),
        };
        using var paint = new SKPaint { IsAntialias = true, IsDither = true, Shader = shader };
        canvas.DrawRoundRect(SKRect.Create(size.X, size.Y), Radius, Radius, paint);

        SKShader Linear(SKPoint start, SKPoint end) => SKShader.CreateLinearGradient(start, end, colors, null, SKShaderTileMode.Clamp);

        SKShader Radial(SKColor[] outwards, float radius, float start)
        {
            float[] stops = [.. outwards.Select((_, index) => float.Lerp(start, 1, index / (outwards.Length - 1f)))];
            var toEllipse = SKMatrix.CreateScaleTranslation(size.X / 2, size.Y / 2, size.X / 2, size.Y / 2);
            return SKShader.CreateRadialGradient(default, radius, outwards, stops, SKShaderTileMode.Clamp, toEllipse);
        }
    }
}
