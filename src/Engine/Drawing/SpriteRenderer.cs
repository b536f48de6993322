using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Shows a picture in the world.</summary>
public sealed class SpriteRenderer : Renderer
{
    public SpriteRenderer()
    {
        SharedMaterial = new Material(Shader.Blend);
        CastsShadow = false;
    }

    /// <summary>A picture from the content folder.</summary>
    [Stored]
    public Sprite? Sprite
    {
        get => SharedMaterial?.Picture;
        set => Material.Picture = value;
    }

    /// <summary>Width and height in metres.</summary>
    [Stored] public Vector2 Size { get; set; } = Vector2.One;

    [Stored] public Color Color { get; set; } = Color.White;

    /// <summary>Always turns to the camera instead of taking its object's rotation.</summary>
    [Stored] public bool FacesCamera { get; set; } = true;

    public override Bounds Bounds
    {
        get
        {
            var reach = MathF.Max(Size.X, Size.Y);
            return new(Transform.Position, new(reach));
        }
    }
}
