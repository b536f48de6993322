using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Lets pointers reach solid shapes that this object's camera sees.</summary>
public sealed class PhysicsRaycaster : ShapeRaycaster<Collider>;

/// <summary>Lets pointers reach flat shapes that this object's camera sees.</summary>
public sealed class Physics2DRaycaster : ShapeRaycaster<Collider2D>;

public abstract class ShapeRaycaster<T> : Raycaster where T : PointerShape
{
    private readonly List<RaycastResult> _found = [];

    /// <summary>The camera on the same object, or else the main one.</summary>
    public override Camera? EventCamera => GetComponent<Camera>() ?? Camera.Main;

    public override void Raycast(Vector2 screen, List<RaycastResult> hits)
    {
        if (EventCamera is not { IsActiveAndEnabled: true } camera)
            return;
        var (origin, direction) = camera.ScreenRay(screen);
        _found.Clear();
        for (var i = 0; i < PointerShape.All.Count; i++)
        {
            if (PointerShape.All[i] is not T shape || (camera.LayerMask & 1 << shape.SceneObject.Layer) == 0)
                continue;
            if (shape.Hit(origin, direction) is { } distance && distance <= camera.Far)
                _found.Add(new(shape.SceneObject, this, distance, origin + direction * distance));
        }
        _found.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        hits.AddRange(_found);
    }
}
