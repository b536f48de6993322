using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>
/// Lays a square grid of walkable points over a map, so that paths needn't be edited when a wall is moved. Points too
/// near to a wall or a structure are left out, and so is whatever cannot be reached from the rest.
/// </summary>
public sealed unsafe class PathGrid
{
    public MapLink Map;
    public MapObjectivePointsDataLink Layout;

    /// <summary>Two opposite corners of the area that the grid covers.</summary>
    public FPVector2 From;
    public FPVector2 To;

    /// <summary>From one point to the next.</summary>
    public FP Spacing;

    /// <summary>How much room a character needs on each side.</summary>
    public FP Clearance;

    /// <summary>How far the boss's home reaches around its camp.</summary>
    public FP BossAreaRadius;

    /// <exception cref="InvalidOperationException">The grid names no map or has no squares.</exception>
    public PathNode[] Bake()
    {
        var map = Map.Instance ?? throw new InvalidOperationException($"The paths name the map '{Map.Guid}', which doesn't exist.");
        var layout = Layout.Instance ?? throw new InvalidOperationException($"The paths name the layout '{Layout.Guid}', which doesn't exist.");
        if (Spacing <= 0)
            throw new InvalidOperationException("The squares of the paths need a spacing above 0.");

        var scene = new PhysicsScene<EntityRef>(map.Grid, null, null);
        var structures = Structures(layout);
        var columns = (int)((To.X - From.X) / Spacing) + 1;
        var rows = (int)((To.Y - From.Y) / Spacing) + 1;
        var nodes = new PathNode?[columns * rows];
        for (var i = 0; i < nodes.Length; i++)
        {
            var position = From + new FPVector2(i % columns, i / columns) * Spacing;
            if (IsFree(scene, structures, position, position))
                nodes[i] = new PathNode
                {
                    Position = position,
                    isCenterBossArea = FPVector2.Distance(position, layout.BossCampLocation.Position) < BossAreaRadius
                };
        }

        var links = Connect(scene, structures, nodes, columns);
        return Number(nodes, links, LargestPart(nodes, links));
    }

    /// <summary>Whether a character can stand there: no wall and no structure is in the way.</summary>
    public bool HasRoom(FPVector2 place) =>
        Map.Instance is not { } map || Layout.Instance is not { } layout
        || IsFree(new PhysicsScene<EntityRef>(map.Grid, null, null), Structures(layout), place, place);

    private static List<(FPVector2 Position, FP Radius)> Structures(MapObjectivePointsData layout)
    {
        var structures = new List<(FPVector2, FP)>();
        Add(layout.BlueNexusData, layout.BlueNexusLocation);
        Add(layout.BlueShieldGeneratorData, layout.BlueShieldGeneratorLocation);
        Add(layout.RedNexusData, layout.RedNexusLocation);
        Add(layout.RedShieldGeneratorData, layout.RedShieldGeneratorLocation);
        return structures;

        void Add(CharacterDataLink data, ObjectivePoint point)
        {
            if (data.Instance?.GetStatsForLevel(0).ShapeConfig is { } shape)
                structures.Add((point.Position, FPMath.Max(shape.CircleRadius, shape.BoxExtents.Magnitude / 2)));
        }
    }

    /// <summary>A character fits all the way from one point to the other.</summary>
    private bool IsFree(PhysicsScene<EntityRef> scene, List<(FPVector2 Position, FP Radius)> structures, FPVector2 from, FPVector2 to)
    {
        foreach (var (position, radius) in structures)
        {
            if (DistanceToLine(position, from, to) < radius + Clearance)
                return false;
        }

        using var atEnd = scene.OverlapCircle(to, Clearance, TargetingHelper.WallLayer, QueryOptions.SkipDynamics);
        if (atEnd.Count > 0 || from == to)
            return atEnd.Count == 0;
        var way = to - from;
        var corridor = ShapeConfig.Box(way.Magnitude, Clearance * 2);
        using var between = scene.OverlapShape((from + to) / 2, FPMath.Atan2(way.Y, way.X), corridor, TargetingHelper.WallLayer, QueryOptions.SkipDynamics);
        return between.Count == 0;
    }

    private static FP DistanceToLine(FPVector2 point, FPVector2 from, FPVector2 to)
    {
        var way = to - from;
        var along = way == FPVector2.Zero ? 0 : FPVector2.Dot(point - from, way) / way.SqrMagnitude;
        return FPVector2.Distance(point, FPVector2.Lerp(from, to, along));
    }

    private List<int>[] Connect(PhysicsScene<EntityRef> scene, List<(FPVector2 Position, FP Radius)> structures, PathNode?[] nodes, int columns)
    {
        var links = Array.ConvertAll(nodes, _ => new List<int>());
        (int Column, int Row)[] ahead = [(1, 0), (-1, 1), (0, 1), (1, 1)];
        for (var i = 0; i < nodes.Length; i++)
        {
            foreach (var (column, row) in ahead)
            {
                var next = i + column + row * columns;
                if (i % columns + column < 0 || i % columns + column >= columns || next >= nodes.Length
                    || nodes[i] is not { } node || nodes[next] is not { } other
                    || !IsFree(scene, structures, node.Position, other.Position))
                    continue;
                links[i].Add(next);
                links[next].Add(i);
            }
        }

        return links;
    }

    /// <summary>Marks the largest group of connected points; the others lie in holes or outside the map.</summary>
    private static bool[] LargestPart(PathNode?[] nodes, List<int>[] links)
    {
        var part = new int[nodes.Length];
        var (largest, most) = (0, 0);
        for (var i = 0; i < nodes.Length; i++)
        {
            if (nodes[i] == null || part[i] != 0)
                continue;
            var size = 0;
            var open = new Stack<int>([i]);
            part[i] = i + 1;
            while (open.TryPop(out var current))
            {
                size++;
                foreach (var next in links[current])
                {
                    if (part[next] != 0)
                        continue;
                    part[next] = i + 1;
                    open.Push(next);
                }
            }

            if (size > most)
                (largest, most) = (i + 1, size);
        }

        return Array.ConvertAll(part, number => number == largest && largest != 0);
    }

    private static PathNode[] Number(PathNode?[] nodes, List<int>[] links, bool[] kept)
    {
        var numbered = new List<PathNode>();
        for (var i = 0; i < nodes.Length; i++)
        {
            if (!kept[i])
                continue;
            nodes[i]!.ID = numbered.Count;
            numbered.Add(nodes[i]!);
        }

        for (var i = 0; i < nodes.Length; i++)
        {
            if (kept[i])
                nodes[i]!.Neighbors = [.. links[i].Select(next => nodes[next]!.ID)];
        }

        return [.. numbered];
    }
}
