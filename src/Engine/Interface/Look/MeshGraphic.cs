using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>A graphic of coloured triangles: tick marks, lines between things, the view on a map.</summary>
public abstract class MeshGraphic : Graphic
{
    // Shared by all graphics: each one is built and recorded before the next begins.
    private static readonly GraphicMesh Mesh = new();

    /// <summary>Laid over the triangles, if there is one.</summary>
    protected virtual Sprite? Texture => null;

    /// <summary>Runs when the graphic is drawn anew: when its size or colour changes, and after <see cref="Graphic.Refresh"/>.</summary>
    protected abstract void BuildMesh(GraphicMesh mesh);

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        Mesh.Clear();
        BuildMesh(Mesh);
        if (Mesh.Indices.Count == 0)
            return;
        var rect = RectTransform.Rect;
        var image = Texture?.ImageFor(size.X * PixelScale);
        var positions = Mesh.Positions.ConvertAll(place => new SKPoint(place.X - rect.Min.X, rect.Max.Y - place.Y)).ToArray();
        var colors = Mesh.Colors.ConvertAll(own => own.ToSkia(color)).ToArray();
        var places = image is null ? null
            : Mesh.TexturePlaces.ConvertAll(place => new SKPoint(place.X * image.Width, (1 - place.Y) * image.Height)).ToArray();
        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, positions, places, colors, [.. Mesh.Indices]);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        paint.Shader = image?.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }
}
