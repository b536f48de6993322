using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A solid shape; a <see cref="PhysicsRaycaster"/> on a camera finds it.</summary>
public abstract class Collider : PointerShape
{
    /// <summary>The distance to the nearest collider along a ray of unit direction; null if none is within reach.</summary>
    public static float? Raycast(Vector3 origin, Vector3 direction, float reach) =>
        All.OfType<Collider>().Select(collider => collider.Hit(origin, direction)).Where(distance => distance <= reach).Min();
}

public sealed class BoxCollider : Collider
{
    [Stored] public Vector3 Center { get; set; }
    [Stored] public Vector3 Size { get; set; } = Vector3.One;

    public override float? Hit(Vector3 origin, Vector3 direction) => HitBox(Center, Size, origin, direction);
}

/// <summary>A flat shape that faces along its object's forward axis; a <see cref="Physics2DRaycaster"/> finds it.</summary>
public abstract class Collider2D : PointerShape;

public sealed class BoxCollider2D : Collider2D
{
    [Stored] public Vector2 Center { get; set; }
    [Stored] public Vector2 Size { get; set; } = Vector2.One;

    public override float? Hit(Vector3 origin, Vector3 direction) => HitBox(new(Center, 0), new(Size, 0), origin, direction);
}
