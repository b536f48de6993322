using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>
/// A part of a canvas: a recording, or another canvas that is drawn in between. A recording that has been replayed for a
/// while without a change is painted into a texture, so that a resting screen costs the processor next to nothing.
/// </summary>
internal sealed class CanvasLayer(SKPicture? picture, SKRectI bounds, int graphics, Canvas? nested, RectClip? clip) : IDisposable
{
    private const int FramesBeforePainting = 12;
    private const int FewestGraphics = 6;
    private const long MostMemory = 160 << 20;

    private static long _memory;
    private static long _paintedInFrame = -1;

    private SKImage? _texture;
    private int _replayed;

    public void Draw(SKCanvas target)
    {
        if (nested is not null)
        {
            var saved = target.Save();
            clip?.Apply(target);
            nested.Draw(target);
            target.RestoreToCount(saved);
            return;
        }
        if (_texture is null && graphics >= FewestGraphics && _replayed++ >= FramesBeforePainting)
            Paint(target);
        if (_texture is null)
            target.DrawPicture(picture!);
        else
            target.DrawImage(_texture, bounds.Left, bounds.Top, new SKSamplingOptions(SKFilterMode.Nearest));
    }

    public void Dispose()
    {
        picture?.Dispose();
        if (_texture is null)
            return;
        _memory -= Memory;
        _texture.Dispose();
        _texture = null;
    }

    private long Memory => (long)bounds.Width * bounds.Height * 4;

    // Only for a graphics card: a picture that is drawn by the processor is drawn once anyway.
    private void Paint(SKCanvas target)
    {
        if (_paintedInFrame == Clock.FrameCount || bounds.IsEmpty || _memory + Memory > MostMemory)
            return;
        if (target.Context is not { } context || !target.TotalMatrix.IsIdentity)
            return;
        _paintedInFrame = Clock.FrameCount;
        using var surface = SKSurface.Create(context, budgeted: true, new SKImageInfo(bounds.Width, bounds.Height, SKColorType.Rgba8888));
        if (surface is null)
            return;
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Translate(-bounds.Left, -bounds.Top);
        surface.Canvas.DrawPicture(picture!);
        _texture = surface.Snapshot();
        _memory += Memory;
    }
}
