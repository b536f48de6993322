using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>A way leads from every spawn point to every place that bots go to.</summary>
internal sealed unsafe class WayCheck(MapObjectivePointsData layout, PathfindingData paths, ContentCheck.Report report)
{
    /// <summary>From the last waypoint on, bots walk straight, and no farther than this.</summary>
    private const int StraightWay = 10;

    private const int MostNodes = 500;

    /// <summary>A character this near to a place has arrived.</summary>
    private const int Arrival = 1;

    private readonly PathSearch _search = new();
    private readonly PhysicsScene<EntityRef>? _map = paths.Grid?.Map.Instance is { } map ? new PhysicsScene<EntityRef>(map.Grid, null, null) : null;

    public void Run()
    {
        report.Require(paths.Nodes.Length <= MostNodes, paths, nameof(paths.Nodes),
            $"{paths.Nodes.Length} points are too many for a search; {MostNodes} are possible");

        var spawns = layout.BlueSpawnPointLocations.Concat(layout.RedSpawnPointLocations).Select(point => point.Position).ToList();
        foreach (var (field, place) in Places())
        {
            foreach (var spawn in spawns)
            {
                if (Explain(spawn, place) is not { } fault)
                    continue;
                report.Add(layout, field, fault);
                break;
            }
        }
    }

    private IEnumerable<(string Field, FPVector2 Place)> Places()
    {
        for (var i = 0; i < layout.CampPoints.Length; i++)
            yield return ($"{nameof(layout.CampPoints)}[{i}]", layout.CampPoints[i].Position);
        yield return (nameof(layout.BossCampLocation), layout.BossCampLocation.Position);

        // The spots from which bots attack structures.
        yield return Beside(nameof(layout.RedShieldGeneratorLocation), layout.RedShieldGeneratorLocation, 6);
        yield return Beside(nameof(layout.RedNexusLocation), layout.RedNexusLocation, -2);
        yield return Beside(nameof(layout.BlueShieldGeneratorLocation), layout.BlueShieldGeneratorLocation, -2);
        yield return Beside(nameof(layout.BlueNexusLocation), layout.BlueNexusLocation, 2);
        foreach (var gate in layout.RedGateLocations.Take(1))
            yield return Beside(nameof(layout.RedGateLocations), gate, -2);
        foreach (var gate in layout.BlueGateLocations.Take(1))
            yield return Beside(nameof(layout.BlueGateLocations), gate, 2);

        var lanes = layout.PlayerAIData.Instance!.PriorityPoints;
        for (var i = 0; i < lanes.Count; i++)
            yield return ($"{nameof(layout.PlayerAIData)}: {nameof(UtilityAIData.PriorityPoints)}[{i}]", lanes[i].Position);
    }

    private static (string Field, FPVector2 Place) Beside(string field, ObjectivePoint structure, int offset) =>
        (field, structure.Position + new FPVector2(offset, 0));

    /// <summary>Why nobody can walk from one place to the other and stand there; null if it is possible.</summary>
    public string? ExplainStand(FPVector2 from, FPVector2 to) =>
        paths.Grid?.HasRoom(to) == false ? $"nobody has room at {to}, as a wall or a structure stands there" : Explain(from, to);

    private string? Explain(FPVector2 from, FPVector2 to)
    {
        var start = PathfindingHelper.FindClosestNode(paths.Nodes, from);
        var end = PathfindingHelper.FindClosestNode(paths.Nodes, to);
        if (!IsStraight(paths.Nodes[start].Position, from))
            return $"the spawn point {from} is cut off from the paths";
        if (!IsStraight(paths.Nodes[end].Position, to))
            return $"bots cannot get to {to}: no straight way of less than {StraightWay} leads there from the nearest way point {paths.Nodes[end].Position}";
        if (start == end)
            return null;
        var avoidsBoss = !paths.Nodes[start].isCenterBossArea && !paths.Nodes[end].isCenterBossArea;
        return _search.Find(paths.Nodes, start, end, avoidsBoss) && _search.Path is [.., var last] && last == end
            ? null
            : $"no path leads from the spawn point {from} to {to}";
    }

    private bool IsStraight(FPVector2 node, FPVector2 place)
    {
        var way = place - node;
        if (way.Magnitude >= StraightWay)
            return false;
        if (_map == null || way.Magnitude <= Arrival)
            return true;
        using var hits = _map.Linecast(node, place - way.Normalized * Arrival, Layers.All, QueryOptions.SkipDynamics);
        return hits.Count == 0;
    }
}
