using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Which part of an image is seen when its <see cref="Image.FillAmount"/> is below 1.</summary>
public enum ImageFill
{
    None,
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,

    /// <summary>Like a clock, from the top.</summary>
    Clockwise,
    CounterClockwise,
}

/// <summary>A picture, a shape of the theme, or a plain rectangle when it has neither.</summary>
public class Image : Graphic
{
    private Sprite? _sprite;
    private Sprite? _overrideSprite;
    private string _style = "";
    private ShapeStyle? _shape;
    private ImageFill _fill;
    private float _fillAmount = 1;
    private float _grayness;
    private bool _keepAspect;
    private SelectionState _state;
    private ShapeLook _before;
    private float _blendTime;
    private float _blended;

    /// <summary>Name of a shape in the theme.</summary>
    [Stored]
    public string Style
    {
        get => _style;
        set
        {
            if (_style == value)
                return;
            _style = value;
            _shape = value == "" ? null : Theme.Current.Shape(value);
            Refresh();
        }
    }

    [Stored]
    public Sprite? Sprite
    {
        get => _sprite;
        set => Change(ref _sprite, value);
    }

    /// <summary>Shown in place of the sprite while there is one.</summary>
    public Sprite? OverrideSprite
    {
        get => _overrideSprite;
        set => Change(ref _overrideSprite, value);
    }

    /// <summary>Keeps the proportions of the picture and leaves the rest of the rectangle free.</summary>
    [Stored]
    public bool KeepAspect
    {
        get => _keepAspect;
        set => Change(ref _keepAspect, value);
    }

    /// <summary>Keeps the proportions of the picture and lets it reach over the rectangle: for what fills the screen.</summary>
    [Stored]
    public bool Cover
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Its colour tints the image. The interface is drawn without shaders, so nothing else of it counts.</summary>
    [Stored]
    public Material? Material
    {
        get;
        set => Change(ref field, value);
    }

    [Stored]
    public ImageFill Fill
    {
        get => _fill;
        set => Change(ref _fill, value);
    }

    [Stored]
    public float FillAmount
    {
        get => _fillAmount;
        set => Change(ref _fillAmount, Math.Clamp(value, 0, 1));
    }

    /// <summary>0 in full colour, 1 in shades of grey: what a player cannot have yet.</summary>
    [Stored]
    public float Grayness
    {
        get => _grayness;
        set => Change(ref _grayness, value);
    }

    /// <summary>Pointers pass through where the picture is less opaque than this; with 0, they hit the whole rectangle.</summary>
    [Stored]
    public float AlphaHitThreshold { get; set; }

    public override bool IsVisible => base.IsVisible && (_fill == ImageFill.None || _fillAmount > 0);

    public override bool IsHitAt(Vector2 screen)
    {
        if (!base.IsHitAt(screen))
            return false;
        if (AlphaHitThreshold <= 0 || !RectTransform.TryScreenToLocal(screen, out var local))
            return true;
        var rect = RectTransform.Rect;
        if ((_overrideSprite ?? _sprite) is not { } sprite)
            return _shape is null || IsInside(local, rect, _shape.For(_state).Radius);
        var (place, fraction) = (Place(rect.Size, sprite), new Vector2(local.X - rect.Min.X, rect.Max.Y - local.Y));
        if (!place.Contains(fraction.X, fraction.Y))
            return false;
        using var pixels = sprite.ImageFor(64).PeekPixels();
        if (pixels is null)
            return true;
        var x = (int)((fraction.X - place.Left) / place.Width * pixels.Width);
        var y = (int)((fraction.Y - place.Top) / place.Height * pixels.Height);
        return pixels.GetPixelColor(Math.Clamp(x, 0, pixels.Width - 1), Math.Clamp(y, 0, pixels.Height - 1)).Alpha
            >= AlphaHitThreshold * 255;
    }

    /// <summary>Blends the shape to the look that it has in a state.</summary>
    public void ShowState(SelectionState state, float seconds = 0)
    {
        if (_state == state || _shape is null)
            return;
        _before = CurrentLook;
        _state = state;
        (_blended, _blendTime) = (0, seconds);
        Refresh();
        if (seconds > 0)
            Fades.Start(this);
    }

    internal override bool StepFade(float seconds)
    {
        var fading = base.StepFade(seconds);
        if (_blended >= _blendTime)
            return fading;
        _blended += seconds;
        Refresh();
        return fading || _blended < _blendTime;
    }

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        color *= Material?.Color ?? Color.White;
        if (_fill != ImageFill.None && _fillAmount < 1)
            ClipToFill(canvas, size);
        if (_shape is not null)
            ShapePainter.Draw(canvas, size, CurrentLook, color);
        if ((_overrideSprite ?? _sprite) is { } sprite)
            DrawSprite(canvas, size, sprite, color);
        else if (_shape is null)
        {
            using var paint = new SKPaint { Color = color.ToSkia(), IsAntialias = true };
            canvas.DrawRect(0, 0, size.X, size.Y, paint);
        }
    }

    private ShapeLook CurrentLook
    {
        get
        {
            ref readonly var look = ref _shape!.For(_state);
            if (_blended >= _blendTime)
                return look;
            var t = _blended / _blendTime;
            return ShapeLook.Lerp(_before, look, t * (2 - t));
        }
    }

    private void DrawSprite(SKCanvas canvas, Vector2 size, Sprite sprite, Color color)
    {
        var place = Place(size, sprite);
        var image = sprite.ImageFor(place.Width * PixelScale);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha(color.ToSkia().Alpha) };
        using var filter = Filter(color.WithAlpha(1));
        paint.ColorFilter = filter;
        var border = sprite.Border;
        if (border == default)
        {
            canvas.DrawImage(image, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
            return;
        }
        var (x, y) = (image.Width / sprite.Size.X, image.Height / sprite.Size.Y);
        var middle = new SKRectI((int)(border.Left * x), (int)(border.Top * y),
            image.Width - (int)(border.Right * x), image.Height - (int)(border.Bottom * y));
        // The corners keep the size that the picture gives them, whatever number of pixels it was painted with.
        canvas.Save();
        canvas.Scale(1 / x, 1 / y);
        canvas.DrawImageNinePatch(image, middle, SKRect.Create(place.Width * x, place.Height * y), SKFilterMode.Linear, paint);
        canvas.Restore();
    }

    private SKColorFilter? Filter(Color color)
    {
        var tint = color == Color.White ? null : SKColorFilter.CreateBlendMode(color.ToSkia(), SKBlendMode.Modulate);
        if (_grayness <= 0)
            return tint;
        var (keep, r, g, b) = (1 - _grayness, 0.3f * _grayness, 0.59f * _grayness, 0.11f * _grayness);
        var gray = SKColorFilter.CreateColorMatrix(
        [
            r + keep, g, b, 0, 0,
            r, g + keep, b, 0, 0,
            r, g, b + keep, 0, 0,
            0, 0, 0, 1, 0,
        ]);
        return tint is null ? gray : SKColorFilter.CreateCompose(tint, gray);
    }

    private SKRect Place(Vector2 size, Sprite sprite)
    {
        if (!_keepAspect && !Cover)
            return SKRect.Create(size.X, size.Y);
        var fit = size / sprite.Size;
        var scale = Cover ? Math.Max(fit.X, fit.Y) : Math.Min(fit.X, fit.Y);
        var (width, height) = (sprite.Size.X * scale, sprite.Size.Y * scale);
        return SKRect.Create((size.X - width) / 2, (size.Y - height) / 2, width, height);
    }

    private void ClipToFill(SKCanvas canvas, Vector2 size)
    {
        // Wider than the rectangle, or the clip would cut edges and shadows on the sides that are whole.
        const float beyond = 256;
        var (x, y) = (size.X * _fillAmount, size.Y * _fillAmount);
        switch (_fill)
        {
            case ImageFill.FromLeft:
                canvas.ClipRect(new SKRect(-beyond, -beyond, x, size.Y + beyond), antialias: true);
                return;
            case ImageFill.FromRight:
                canvas.ClipRect(new SKRect(size.X - x, -beyond, size.X + beyond, size.Y + beyond), antialias: true);
                return;
            case ImageFill.FromTop:
                canvas.ClipRect(new SKRect(-beyond, -beyond, size.X + beyond, y), antialias: true);
                return;
            case ImageFill.FromBottom:
                canvas.ClipRect(new SKRect(-beyond, size.Y - y, size.X + beyond, size.Y + beyond), antialias: true);
                return;
        }
        var (center, reach) = (size / 2, size.Length());
        var sweep = 360 * _fillAmount * (_fill == ImageFill.Clockwise ? 1 : -1);
        using var builder = new SKPathBuilder();
        builder.MoveTo(center.X, center.Y);
        builder.ArcTo(new SKRect(center.X - reach, center.Y - reach, center.X + reach, center.Y + reach), -90, sweep, false);
        builder.Close();
        using var slice = builder.Detach();
        canvas.ClipPath(slice, antialias: true);
    }

    private static bool IsInside(Vector2 point, Rect rect, float radius)
    {
        radius = Math.Min(radius, Math.Min(rect.Width, rect.Height) / 2);
        var middle = rect.Grow(-radius);
        return Vector2.Distance(point, middle.Clamp(point)) <= radius;
    }
}
