using System.Numerics;
using SkiaSharp;
using Svg.Skia;

namespace Thornmaw.Engine;

/// <summary>A picture of the interface: an SVG drawing, sharp at any size, or a PNG or JPEG.</summary>
public sealed class Sprite : DataAsset
{
    private static readonly Dictionary<string, Sprite> Missing = [];
    private static readonly TextCache<SKPicture?> Drawings = new(static (_, text) => new SKSvg().FromSvg(text));

    private readonly SKPicture? _drawing;
    private readonly SKImage? _image;
    private readonly Dictionary<int, SKImage> _sizes = [];

    private Sprite(string name, SKPicture drawing)
    {
        (Name, _drawing) = (name, drawing);
        Size = new(drawing.CullRect.Width, drawing.CullRect.Height);
    }

    public Sprite(string name, SKImage image)
    {
        (Name, _image) = (name, image);
        Size = new(image.Width, image.Height);
    }

    public Vector2 Size { get; }

    /// <summary>Parts at the sides that keep their size when the middle stretches.</summary>
    public Edges Border { get; set; }

    /// <summary>
    /// The picture of that path in the content folder: "icons/lock". A missing one is logged once, and shows as a crossed
    /// box.
    /// </summary>
    public static Sprite Load(string path)
    {
        if (Resources.Load<Sprite>(path) is { } sprite)
            return sprite;
        if (Missing.TryGetValue(path, out var box))
            return box;
        Log.Error($"There is no picture '{path}' in {Content.Folder}.");
        return Missing[path] = new(path, CrossedBox());
    }

    /// <summary>Frees the pixels of a drawing that won't be shown for a long time; it is painted again when it is needed.</summary>
    public void FreePixels()
    {
        foreach (var image in _sizes.Values)
            image.Dispose();
        _sizes.Clear();
    }

    /// <exception cref="InvalidDataException">The file is no picture.</exception>
    internal static Sprite Read(string file)
    {
        if (!file.EndsWith(".svg", StringComparison.Ordinal))
            return new("", SKImage.FromEncodedData(file) ?? throw new InvalidDataException($"{file} is no picture that can be read."));
        return Drawings.Get(file) is { CullRect: { Width: > 0, Height: > 0 } } drawing
            ? new("", drawing)
            : throw new InvalidDataException($"{file} is no SVG drawing with a size.");
    }

    /// <summary>The picture painted at least so many pixels wide, up to a limit. A PNG or JPEG has only its own size.</summary>
    internal SKImage ImageFor(float pixelsWide)
    {
        if (_image is not null)
            return _image;
        // Steps of a half octave: growing icons are painted anew now and then, not in every frame.
        var step = (int)MathF.Ceiling(MathF.Log2(Math.Clamp(pixelsWide, 8, 2048)) * 2);
        return _sizes.TryGetValue(step, out var image) ? image : _sizes[step] = Paint(MathF.Pow(2, step / 2f) / Size.X);
    }

    private SKImage Paint(float scale)
    {
        using var surface = SKSurface.Create(new SKImageInfo(
            Math.Max(1, (int)MathF.Ceiling(Size.X * scale)), Math.Max(1, (int)MathF.Ceiling(Size.Y * scale)),
            SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-_drawing!.CullRect.Left, -_drawing.CullRect.Top);
        surface.Canvas.DrawPicture(_drawing);
        return surface.Snapshot();
    }

    private static SKPicture CrossedBox()
    {
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(SKRect.Create(64, 64));
        using var paint = new SKPaint { Color = SKColors.Magenta, Style = SKPaintStyle.Stroke, StrokeWidth = 4 };
        canvas.DrawRect(2, 2, 60, 60, paint);
        canvas.DrawLine(2, 2, 62, 62, paint);
        canvas.DrawLine(62, 2, 2, 62, paint);
        return recorder.EndRecording();
    }
}
