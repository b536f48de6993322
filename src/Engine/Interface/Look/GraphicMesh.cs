using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Corners and triangles of a <see cref="MeshGraphic"/>, in its rectangle's own space.</summary>
public sealed class GraphicMesh
{
    public List<Vector2> Positions { get; } = [];
    public List<Color> Colors { get; } = [];
    internal List<Vector2> TexturePlaces { get; } = [];
    public List<ushort> Indices { get; } = [];

    public int VertexCount => Positions.Count;

    /// <param name="texturePlace">Place in the sprite: 0 0 is its lower left corner, 1 1 the upper right.</param>
    public void AddVertex(Vector2 position, Color color, Vector2 texturePlace = default)
    {
        Positions.Add(position);
        Colors.Add(color);
        TexturePlaces.Add(texturePlace);
    }

    public void AddTriangle(int a, int b, int c)
    {
        Indices.Add(checked((ushort)a));
        Indices.Add(checked((ushort)b));
        Indices.Add(checked((ushort)c));
    }

    /// <summary>Four corners in the order of going around.</summary>
    public void AddQuad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color)
    {
        var first = VertexCount;
        AddVertex(a, color);
        AddVertex(b, color);
        AddVertex(c, color);
        AddVertex(d, color);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>A straight line with a width.</summary>
    public void AddLine(Vector2 from, Vector2 to, float width, Color color)
    {
        var way = to - from;
        if (way == Vector2.Zero)
            return;
        var side = Vector2.Normalize(new(-way.Y, way.X)) * width / 2;
        AddQuad(from - side, from + side, to + side, to - side, color);
    }

    internal void Clear()
    {
        Positions.Clear();
        Colors.Clear();
        TexturePlaces.Clear();
        Indices.Clear();
    }
}
