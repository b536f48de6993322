using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Shows in the interface what a camera sees: a hero on its stand, a chest that opens.</summary>
public sealed class CameraImage : Graphic
{
    private RenderTexture? _texture;

    [Stored] public Camera? Camera { get; set; }

    /// <summary>A picture that was drawn elsewhere, shown instead of the camera's.</summary>
    public RenderTexture? Texture { get; set; }

    protected override void OnLateFrame()
    {
        if (Camera.IsAlive())
            Fit(Camera);
        Refresh();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Camera.IsAlive() && Camera.Target == _texture)
            Camera.Target = null;
        RenderTexture.ReleaseTemporary(_texture);
        _texture = null;
    }

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        if ((Texture ?? _texture)?.Image is not { } image)
            return;
        using var paint =
            new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode((SKColor)new SKColorF(color.R, color.G, color.B, color.A), SKBlendMode.Modulate) };
        canvas.DrawImage(image, SKRect.Create(size.X, size.Y), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.None), paint);
    }

    private void Fit(Camera camera)
    {
        var size = RectTransform.Rect.Size * (PixelScale > 0 ? PixelScale : 1) * Quality.Supersampling;
        // Both sides shrink alike, or the picture would be stretched.
        size *= MathF.Min(1, 2048 / MathF.Max(size.X, size.Y));
        var (width, height) = (Math.Clamp((int)size.X, 16, 2048), Math.Clamp((int)size.Y, 16, 2048));
        if (_texture is null || _texture.Width != width || _texture.Height != height)
        {
            RenderTexture.ReleaseTemporary(_texture);
            _texture = RenderTexture.GetTemporary(width, height, depthBits: 16);
        }
        camera.Target = _texture;
    }
}
