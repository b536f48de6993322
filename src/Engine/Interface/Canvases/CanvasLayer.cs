using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>
/// A part of a canvas: a recording, or another canvas that is drawn in between. A recording that has been replayed for a
/// while without a change is painted into a texture, so that a resting screen costs the processor next to nothing.
/// </summary>
/// <param name="covered">The pixels that each graphic of the recording may touch.</param>
internal sealed class CanvasLayer(SKPicture? picture, List<SKRectI> covered, Canvas? nested, RectClip? clip) : IDisposable
{
    private const int FramesBeforePainting = 12;
    private const int FewestGraphics = 2;
    private const long MostMemory = 160 << 20;

    private static long _memory;
    private static long _paintedInFrame = -1;

    private readonly List<SKRectI> _pieces = [];
    private SKImage? _texture;
    private SKRectI _bounds;
    private int _replayed;

    /// <param name="shift">Pixels by which the recording has moved as a whole; a nested canvas keeps track of its own.</param>
    public void Draw(SKCanvas target, SKPointI shift)
    {
        if (nested is not null)
        {
            var saved = target.Save();
            clip?.Apply(target);
            nested.Draw(target);
            target.RestoreToCount(saved);
            return;
        }
        if (_texture is null && _replayed++ >= FramesBeforePainting && IsWorthPainting)
            Paint(target);
        if (_texture is null)
        {
            target.DrawPicture(picture!, shift);
            return;
        }
        // Draws only the pieces that hold something: a few graphics in the corners must not cost a whole screen of clear pixels.
        foreach (var piece in _pieces)
        {
            var source = SKRect.Create(piece.Left - _bounds.Left, piece.Top - _bounds.Top, piece.Width, piece.Height);
            target.DrawImage(_texture, source, SKRectI.Create(piece.Location + shift, piece.Size), new SKSamplingOptions(SKFilterMode.Nearest));
        }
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

    private long Memory => (long)_bounds.Width * _bounds.Height * 4;

    // Many graphics are many draw calls; a few large ones, such as a backdrop, paint each pixel several times.
    private bool IsWorthPainting { get; } = covered.Count >= FewestGraphics
        || covered.Sum(static area => (float)area.Width * area.Height) > Devices.ScreenSize.X * Devices.ScreenSize.Y * 1.5f;

    // Only with a graphics card: pictures that the processor draws are needed just once, so a texture would never pay.
    private void Paint(SKCanvas target)
    {
        if (_paintedInFrame == Clock.FrameCount || target.Context is not { } context || !target.TotalMatrix.IsIdentity)
            return;
        if (_pieces.Count == 0)
            FindPieces();
        if (_bounds.IsEmpty || _memory + Memory > MostMemory)
            return;
        _paintedInFrame = Clock.FrameCount;
        using var surface = SKSurface.Create(context, budgeted: true, new SKImageInfo(_bounds.Width, _bounds.Height, SKColorType.Rgba8888));
        if (surface is null)
            return;
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Translate(-_bounds.Left, -_bounds.Top);
        surface.Canvas.DrawPicture(picture!);
        _texture = surface.Snapshot();
        _memory += Memory;
    }

    private void FindPieces()
    {
        using var region = new SKRegion();
        foreach (var area in covered)
            region.Op(area, SKRegionOperation.Union);
        _bounds = region.Bounds;
        using var pieces = region.CreateRectIterator();
        while (pieces.Next(out var piece))
            _pieces.Add(piece);
    }
}
