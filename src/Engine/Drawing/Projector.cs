using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Shapes that a projector draws by itself, sharp at any size.</summary>
public enum GroundMark
{
    /// <summary>The material's main texture.</summary>
    Picture,

    /// <summary>A danger that fills a circle.</summary>
    Disc,

    /// <summary>The line of a circle, as below a hero.</summary>
    Ring,

    /// <summary>A slice of <see cref="Projector.Angle"/> degrees, opening forwards.</summary>
    Sector,

    /// <summary>A strip from the object forwards.</summary>
    Lane,

    /// <summary>A strip that ends in a point.</summary>
    Arrow,

    /// <summary>A soft dark spot.</summary>
    Shadow,

    /// <summary>The light of a shining object on the ground around it, if <see cref="Quality.ThrowsLight"/> is set.</summary>
    Light,
}

/// <summary>Draws onto the ground below its object.</summary>
public sealed class Projector : Renderer
{
    public Projector()
    {
        SharedMaterial = new Material(Shader.Blend);
        CastsShadow = false;
    }

    [Stored] public GroundMark Mark { get; set; } = GroundMark.Disc;

    /// <summary>Width and depth in metres.</summary>
    [Stored] public Vector2 Size { get; set; } = new(2, 2);

    [Stored] public float Angle { get; set; } = 90;

    /// <summary>How far the danger that is marked has built up, from 0 to 1; shown as a brighter inner part.</summary>
    [Stored] public float Fill { get; set; }

    [Stored] public Color Color { get; set; } = Color.White;

    public override Bounds Bounds
    {
        get
        {
            var reach = MathF.Max(Size.X, Size.Y) * 2;
            return new(Transform.Position, new(reach, 0.1f, reach));
        }
    }
}
