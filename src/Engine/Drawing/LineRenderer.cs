using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A ribbon through a list of points, turned towards the camera unless it lies flat.</summary>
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

    /// <summary>Adds its light to what lies behind instead of covering it.</summary>
    [Stored] public bool Glows { get; set; }

    /// <summary>Drawn in dashes, which the material's texture offset and z of its "_Direction" move along the line.</summary>
    [Stored] public bool Dashed { get; set; }

    /// <summary>Lies flat on the ground instead of turning to the camera.</summary>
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
