using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Tall grass that one can hide in. It moves in the wind and bends away from every <see cref="Tread"/>.</summary>
public sealed class Brush : MeshRenderer
{
    public Brush() => SharedMaterial = Blades.Material;

    /// <summary>Width and depth on the ground.</summary>
    [Stored] public Vector2 Size { get; set; } = new(5, 3);

    [Stored] public float Height { get; set; } = 1;

    /// <summary>Blades on a square metre.</summary>
    [Stored] public float Density { get; set; } = 95;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Mesh ??= Blades.Brush(Size, Height, Density, (int)(Transform.Position.X * 13 + Transform.Position.Z * 7));
    }
}
