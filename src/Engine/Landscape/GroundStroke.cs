using System.Numerics;

namespace Thornmaw.Engine;

public enum GroundKind
{
    /// <summary>Trodden earth with pebbles.</summary>
    Path,

    /// <summary>A river or a lake. Where a path crosses it, there is a ford.</summary>
    Water,

    /// <summary>Old stone slabs.</summary>
    Paving,

    /// <summary>Dark forest floor.</summary>
    Forest,
}

/// <summary>A stroke of the brush that paints the ground: a smooth line through some points, or a round spot at one.</summary>
[Storable]
public sealed class GroundStroke
{
    public GroundKind Kind;
    public float Width = 4;
    public List<Vector2> Points = [];

    public GroundStroke() { }

    public GroundStroke(GroundKind kind, float width, params Vector2[] points) => (Kind, Width, Points) = (kind, width, [.. points]);

    /// <summary>The line with bends rounded off.</summary>
    internal Vector2[] Smooth()
    {
        const int steps = 8;
        if (Points.Count < 3)
            return [.. Points];
        var line = new List<Vector2>();
        for (var i = 0; i < Points.Count - 1; i++)
            for (var step = 0; step < steps; step++)
                line.Add(Between(Points[Math.Max(i - 1, 0)], Points[i], Points[i + 1], Points[Math.Min(i + 2, Points.Count - 1)], step / (float)steps));
        line.Add(Points[^1]);
        return [.. line];
    }

    private static Vector2 Between(Vector2 before, Vector2 from, Vector2 to, Vector2 after, float t) =>
        0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * t * t + (3 * from - before - 3 * to + after) * t * t * t);
}
