namespace Thornmaw.Lockstep;

/// <summary>A convex outline around its own origin.</summary>
public sealed class PolygonCollider : AssetObject
{
    private FPVector2[] _points = [];

    /// <summary>The corners, in either direction. A dent or too many corners are refused: cut such a shape in two.</summary>
    public FPVector2[] Points
    {
        get => _points;
        set => _points = CounterClockwise(value);
    }

    internal FP Reach
    {
        get
        {
            var reach = FP.Zero;
            foreach (var point in _points)
                reach = FPMath.Max(reach, point.Magnitude + FP.FromRaw(2));
            return reach;
        }
    }

    private FPVector2[] CounterClockwise(FPVector2[] points)
    {
        if (points.Length is < 3 or > Outline.MaxCorners)
            throw new ArgumentException($"{this} has {points.Length} corners; 3 to {Outline.MaxCorners} are possible.");
        var left = 0;
        for (var i = 0; i < points.Length; i++)
        {
            var (a, b, c) = (points[i], points[(i + 1) % points.Length], points[(i + 2) % points.Length]);
            var turn = FPVector2.Cross(b - a, c - b);
            if (turn == 0)
                throw new ArgumentException($"{this} has no corner at {b}; leave that point out.");
            left += turn > 0 ? 1 : 0;
        }
        if (left != 0 && left != points.Length)
            throw new ArgumentException($"{this} has a dent; cut it in two.");
        var ordered = points.ToArray();
        if (left == 0)
            Array.Reverse(ordered);
        return ordered;
    }
}
