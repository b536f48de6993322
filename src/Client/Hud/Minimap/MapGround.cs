using System.Numerics;
using SkiaSharp;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// The picture below the icons: the match's own land as seen from high above. For a map without a picture file, its ground,
/// brush and walls are drawn.
/// </summary>
public sealed unsafe class MapGround : Graphic
{
    private const int PixelsPerMetre = 4;

    private static readonly (GroundKind Kind, Color Colour)[] Kinds =
    [
        (GroundKind.Forest, Rgb(0x1D3A38)), (GroundKind.Water, Rgb(0x2B7F9E)), (GroundKind.Path, Rgb(0xB99B6B)), (GroundKind.Paving, Rgb(0x9DA0AE)),
    ];

    private static readonly Color Grass = Rgb(0x2F5A45);
    private static readonly Color Brush = Rgb(0x5FA552);
    private static readonly Color Wall = Rgb(0x131B2C);

    /// <summary>The radius of the picture's rounded corners.</summary>
    public float radius;

    /// <summary>Width and depth of the part of the world that the icons move in.</summary>
    public Vector2 metres = new(192, 96);

    private Ground? _ground;
    private SKImage? _picture;

    protected override void OnFrame()
    {
        // The ground comes later than this object: the arena is a scene of its own, which opens after the match's.
        if (Ground.Current == _ground || LockstepGame.Frame is not { } frame)
            return;
        _ground = Ground.Current;
        _picture?.Dispose();
        _picture = _ground == null ? null : Photograph(frame.Global->Map.Asset) ?? Paint(_ground.Map, frame.Global->Map.Asset);
        Refresh();
    }

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        if (_picture == null || _ground == null)
            return;
        using var corners = new SKRoundRect(SKRect.Create(size.X, size.Y), radius);
        canvas.ClipRoundRect(corners, antialias: true);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha((byte)(color.A * 255)) };
        // The land extends beyond the cliffs, where the map ends.
        var part = metres / _ground.Size * new Vector2(_picture.Width, _picture.Height);
        var shown = SKRect.Create((_picture.Width - part.X) / 2, (_picture.Height - part.Y) / 2, part.X, part.Y);
        canvas.DrawImage(_picture, shown, SKRect.Create(size.X, size.Y), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _picture?.Dispose();
    }

    private static SKImage? Photograph(Map? map)
    {
        var path = Content.PathOf($"maps/{map?.Name}.jpg");
        if (!File.Exists(path))
            return null;
        using var photograph = SKBitmap.Decode(path);
        using var canvas = new SKCanvas(photograph);
        // Icons must stand out from the land.
        canvas.DrawColor(new SKColor(0xB4, 0xB8, 0xCC), SKBlendMode.Modulate);
        return SKImage.FromBitmap(photograph);
    }

    private static SKImage Paint(GroundMap ground, Map? map)
    {
        var (width, height) = ((int)ground.Size.X * PixelsPerMetre, (int)ground.Size.Y * PixelsPerMetre);
        using var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
                pixels.SetPixel(x, y, ColourAt(ground, new Vector2(x + 0.5f - width / 2f, height / 2f - y - 0.5f) / PixelsPerMetre));
        using var canvas = new SKCanvas(pixels);
        canvas.Translate(width / 2f, height / 2f);
        canvas.Scale(PixelsPerMetre, -PixelsPerMetre);
        foreach (var collider in map?.StaticColliders ?? [])
            if (collider.Layer == Layers.Brush)
                Draw(canvas, collider, Brush, 0);
        foreach (var collider in map?.StaticColliders ?? [])
            if (collider.Layer is Layers.Wall or Layers.OuterWall)
                Draw(canvas, collider, Wall, 0.8f);
        return SKImage.FromBitmap(pixels);
    }

    private static SKColor ColourAt(GroundMap ground, Vector2 place)
    {
        var colour = Grass;
        foreach (var (kind, own) in Kinds)
            colour = Color.Lerp(colour, own, 0.5f - ground.DistanceTo(kind, place) * 2);
        return ToSkia(colour);
    }

    /// <param name="margin">Metres by which thin things are drawn thicker, or nobody would see them.</param>
    private static void Draw(SKCanvas canvas, Lockstep.StaticCollider collider, Color colour, float margin)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = ToSkia(colour), StrokeWidth = margin * 2, StrokeJoin = SKStrokeJoin.Round };
        paint.Style = margin > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        canvas.Save();
        canvas.Translate(collider.Position.X.AsFloat, collider.Position.Y.AsFloat);
        canvas.RotateRadians(collider.Rotation.AsFloat);
        var shape = collider.Shape;
        switch (shape.Kind)
        {
            case Lockstep.ShapeKind.Circle:
                canvas.DrawCircle(0, 0, shape.CircleRadius.AsFloat, paint);
                break;
            case Lockstep.ShapeKind.Box:
                var (width, depth) = (shape.BoxExtents.X.AsFloat, shape.BoxExtents.Y.AsFloat);
                canvas.DrawRect(-width / 2, -depth / 2, width, depth, paint);
                break;
            case Lockstep.ShapeKind.Polygon when Lockstep.AssetDatabase.Current.Find<Lockstep.PolygonCollider>(shape.Polygon) is { } polygon:
                using (var outline = new SKPathBuilder())
                {
                    outline.AddPoly([.. polygon.Points.Select(static point => new SKPoint(point.X.AsFloat, point.Y.AsFloat))], close: true);
                    using var path = outline.Detach();
                    canvas.DrawPath(path, paint);
                }
                break;
        }
        canvas.Restore();
    }

    private static Color Rgb(int value) => new((value >> 16) / 255f, (value >> 8 & 0xFF) / 255f, (value & 0xFF) / 255f);

    private static SKColor ToSkia(Color colour) => new((byte)(colour.R * 255), (byte)(colour.G * 255), (byte)(colour.B * 255));
}
