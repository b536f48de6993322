using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A ribbon through some points that always shows its broad side.</summary>
public class LineRenderer : Renderer
{
    public LineRenderer()
    {
        SharedMaterial = new Material(Shader.Blend);
        CastsShadow = false;
    }

    /// <summary>Points in the world, first to last.</summary>
    public List<Vector3> Points { get; } = [];

    [Stored] public float StartWidth { get; set; } = 0.1f;
    [Stored] public float EndWidth { get; set; } = 0.1f;
    [Stored] public Color StartColor { get; set; } = Color.White;
    [Stored] public Color EndColor { get; set; } = Color.White;

    /// <summary>Adds light, in place of covering what lies behind.</summary>
    [Stored] public bool Glows { get; set; }

    /// <summary>
    /// Drawn in dashes. They run along with the material's texture offset and with z of its "_Direction".
    /// </summary>
    [Stored] public bool Dashed { get; set; }

    /// <summary>Lies on the ground, in place of turning to the camera.</summary>
    [Stored] public bool LiesFlat { get; set; }

    public override Bounds Bounds
    {
        get
        {
            if (Points.Count == 0)
                return new(Transform.Position, Vector3.Zero);
            var (lowest, highest) = (Points[0], Points[0]);
            foreach (var point in Points)
                (lowest, highest) = (Vector3.Min(lowest, point), Vector3.Max(highest, point));
            var width = new Vector3(MathF.Max(StartWidth, EndWidth));
            return Bounds.Between(lowest - width, highest + width);
        }
    }
}
