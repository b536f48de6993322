using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>
/// Something that fills a rectangle with a picture. The drawing is recorded once and replayed until <see cref="Refresh"/>
/// says that it looks different.
/// </summary>
public abstract class Graphic : InterfaceBehaviour
{
    private static readonly SKPictureRecorder Recorder = new();

    private Color _color = Color.White;
    private Color _tint = Color.White;
    private SKPicture? _drawing;
    private Vector2 _drawnSize;
    private float _drawnAlpha;
    private float _drawnScale;
    private SKMatrix _drawnAt;
    private Color _fadeFrom;
    private Color _fadeTo;
    private float _fadeTime;
    private float _fadePassed = 1;

    /// <summary>Multiplied with whatever is drawn.</summary>
    [Stored]
    public Color Color
    {
        get => _color;
        set => Change(ref _color, value);
    }

    /// <summary>Pointers hit this graphic and nothing behind it.</summary>
    [Stored]
    public bool RayTarget { get; set; } = true;

    /// <summary>A second colour for states that come and go: a button that is held or disabled.</summary>
    public Color Tint
    {
        get => _tint;
        set => Change(ref _tint, value);
    }

    /// <summary>Blends the tint over so many real seconds.</summary>
    public void FadeTint(Color target, float seconds)
    {
        if (_tint == target && _fadePassed >= _fadeTime)
            return;
        if (seconds <= 0 || !IsActiveAndEnabled)
        {
            _fadePassed = _fadeTime;
            Tint = target;
            return;
        }
        (_fadeFrom, _fadeTo, _fadeTime, _fadePassed) = (_tint, target, seconds, 0);
        Fades.Start(this);
    }

    /// <summary>False while there is nothing to see, so that nothing is recorded for it.</summary>
    public virtual bool IsVisible => _color.A > 0 && _tint.A > 0;

    /// <summary>The rectangle to draw, in the object's own space.</summary>
    public Rect PixelAdjustedRect => RectTransform.Rect;

    /// <summary>Has the graphic drawn again in this frame.</summary>
    public void Refresh()
    {
        _drawing?.Dispose();
        _drawing = null;
        RectTransform.DrawnBy?.Redraw();
    }

    /// <summary>Whether a pointer at this pixel of the screen hits the graphic.</summary>
    public virtual bool IsHitAt(Vector2 screen) => RectTransform.ContainsScreenPoint(screen);

    /// <summary>Screen pixels for one unit, rounded up in steps, for pictures that are painted in the size shown.</summary>
    protected float PixelScale => _drawnScale;

    /// <summary>The pixels of the screen that the last drawing touches, with its shadows and outlines.</summary>
    // Recorded with useRTree, a picture knows the bounds of what it draws.
    internal SKRectI DrawnPixels => SKRectI.Ceiling(_drawnAt.MapRect(_drawing!.CullRect), true);

    /// <summary>Whole pixels that the graphic has moved since it was drawn; null if it was turned, scaled or moved by part of a pixel.</summary>
    internal SKPointI? WayMoved
    {
        get
        {
            var now = RectTransform.DrawingMatrix();
            var way = new Vector2(now.TransX - _drawnAt.TransX, now.TransY - _drawnAt.TransY);
            var pixels = Vector2.Round(way);
            (now.TransX, now.TransY) = (_drawnAt.TransX, _drawnAt.TransY);
            return now == _drawnAt && Vector2.Distance(way, pixels) < 0.02f ? new((int)pixels.X, (int)pixels.Y) : null;
        }
    }

    internal void DrawOn(SKCanvas canvas, float alpha)
    {
        var matrix = RectTransform.DrawingMatrix();
        var scale = MathF.Sqrt(MathF.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        var grown = scale > _drawnScale || scale < _drawnScale * 0.4f;
        // Compared here, because nobody tells a graphic of a new size while it is hidden.
        var size = RectTransform.Rect.Size;
        if (_drawing is null || _drawnSize != size || _drawnAlpha != alpha || grown)
        {
            if (grown)
                _drawnScale = MathF.Pow(2, MathF.Ceiling(MathF.Log2(Math.Max(scale, 0.01f)) * 2) / 2);
            var bounds = SKRect.Create(size.X, size.Y);
            bounds.Inflate(256, 256);
            _drawing?.Dispose();
            Draw(Recorder.BeginRecording(bounds, useRTree: true), size, (_color * _tint).Fade(alpha));
            _drawing = Recorder.EndRecording();
            (_drawnSize, _drawnAlpha) = (size, alpha);
        }
        _drawnAt = matrix;
        canvas.Save();
        canvas.Concat(matrix);
        canvas.DrawPicture(_drawing);
        canvas.Restore();
    }

    /// <summary>One step of whatever is being blended; false when nothing is left to do.</summary>
    internal virtual bool StepFade(float seconds)
    {
        if (_fadePassed >= _fadeTime)
            return false;
        _fadePassed += seconds;
        Tint = Color.Lerp(_fadeFrom, _fadeTo, _fadePassed / _fadeTime);
        return _fadePassed < _fadeTime;
    }

    /// <summary>
    /// Draws into a space as large as the rectangle, from its upper left corner downwards. <paramref name="color"/> holds
    /// everything that tints or fades the graphic.
    /// </summary>
    protected abstract void Draw(SKCanvas canvas, Vector2 size, Color color);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Refresh();
    }

    protected override void OnEnabled() => Canvas.Change(Transform);

    protected override void OnDisabled() => Canvas.Change(Transform);

    protected override void OnSizeChanged() => Refresh();

    protected override void OnDestroyed()
    {
        _drawing?.Dispose();
        _drawing = null;
    }
}
