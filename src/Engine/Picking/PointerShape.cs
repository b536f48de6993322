using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A shape in the world that pointers can hit. Obstacles for heroes are part of the simulation instead.</summary>
public abstract class PointerShape : Behaviour
{
    private static readonly List<PointerShape> Open = [];

    internal static IReadOnlyList<PointerShape> All => Open;

    /// <summary>Distance along a line of sight, in lengths of the direction; nothing when the line misses.</summary>
    public abstract float? Hit(Vector3 origin, Vector3 direction);

    protected override void OnEnabled() => Open.Add(this);

    protected override void OnDisabled() => Open.Remove(this);

    /// <summary>Where a line enters a box that stands in the object's own space.</summary>
    protected float? HitBox(Vector3 center, Vector3 size, Vector3 origin, Vector3 direction)
    {
        var back = Transform.WorldToLocal;
        var start = Vector3.Transform(origin, back) - center;
        var way = Vector3.TransformNormal(direction, back);
        var (enter, leave) = (0f, float.PositiveInfinity);
        for (var axis = 0; axis < 3; axis++)
        {
            var half = MathF.Abs(size[axis]) / 2;
            if (way[axis] == 0)
            {
                if (MathF.Abs(start[axis]) > half)
                    return null;
                continue;
            }
            var (a, b) = ((-half - start[axis]) / way[axis], (half - start[axis]) / way[axis]);
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter <= leave ? enter : null;
    }
}
