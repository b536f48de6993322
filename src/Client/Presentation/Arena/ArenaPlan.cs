using System.Numerics;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A wall seen from above: a box of this length and thickness, or a round rock.</summary>
internal readonly record struct ArenaWall(Vector2 Middle, float Length, float Thickness, float Turn, bool IsRound)
{
    public Vector2 Along => new(MathF.Cos(Turn), MathF.Sin(Turn));

    public float DistanceTo(Vector2 place)
    {
        var away = place - Middle;
        if (IsRound)
            return away.Length() - Thickness / 2;
        var along = Along;
        var inside = Vector2.Abs(new(Vector2.Dot(away, along), Vector2.Dot(away, new(-along.Y, along.X)))) - new Vector2(Length, Thickness) / 2;
        return Vector2.Max(inside, Vector2.Zero).Length() + MathF.Min(MathF.Max(inside.X, inside.Y), 0);
    }
}

/// <summary>A camp, with beasts or only with health pots.</summary>
internal readonly record struct ArenaCamp(Vector2 Place, bool HasBeasts);

/// <summary>An upright rectangle on the ground.</summary>
internal readonly record struct ArenaZone(Vector2 Middle, Vector2 Size);

/// <summary>What a team owns: its buildings, its gates, where its heroes begin, and the hall in which they heal.</summary>
internal sealed record ArenaBase(Team Team, Vector2 Nexus, Vector2 Generator, Vector2[] Spawns, Vector2[] Gates, ArenaZone Hall)
{
    /// <summary>1 when the enemy is to the right, -1 when to the left.</summary>
    public float Front => Nexus.X < 0 ? 1 : -1;
}

/// <summary>A map as the builders of the arena need it: in metres, and sorted by purpose.</summary>
internal sealed class ArenaPlan
{
    public ArenaPlan(Map map, MapObjectivePointsData layout)
    {
        foreach (var collider in map.StaticColliders)
        {
            var wall = Read(collider);
            (collider.Layer == Layers.OuterWall ? Edges : collider.Layer == Layers.Brush ? Brush : Walls).Add(wall);
        }
        Reach = Edges.Count == 0
            ? new(map.WorldExtent, map.WorldExtent)
            : new(Edges.Max(static edge => MathF.Abs(edge.Middle.X)), Edges.Max(static edge => MathF.Abs(edge.Middle.Y)));
        Bases =
        [
            new(Team.Blue, Point(layout.BlueNexusLocation), Point(layout.BlueShieldGeneratorLocation),
                Points(layout.BlueSpawnPointLocations), Points(layout.BlueGateLocations), Zone(layout.BlueHealZone)),
            new(Team.Red, Point(layout.RedNexusLocation), Point(layout.RedShieldGeneratorLocation),
                Points(layout.RedSpawnPointLocations), Points(layout.RedGateLocations), Zone(layout.RedHealZone)),
        ];
        Lair = Point(layout.BossCampLocation);
        foreach (var camp in layout.CampPoints)
            Camps.Add(new(Vector(camp.Position), camp.CampData.Instance is not InanimateCamp));
        ReadLanes(layout.PlayerAIData.Instance?.PriorityPoints ?? []);
    }

    /// <summary>From the middle to the cliffs on each side.</summary>
    public Vector2 Reach { get; }

    public List<ArenaWall> Walls { get; } = [];
    public List<ArenaWall> Edges { get; } = [];
    public List<ArenaWall> Brush { get; } = [];
    public List<ArenaCamp> Camps { get; } = [];
    public ArenaBase[] Bases { get; }
    public Vector2 Lair { get; }

    /// <summary>From one nexus to the other, through the gates.</summary>
    public List<Vector2[]> Lanes { get; } = [];

    public float DistanceToWalls(Vector2 place)
    {
        var nearest = float.MaxValue;
        foreach (var wall in Walls)
            nearest = MathF.Min(nearest, wall.DistanceTo(place));
        foreach (var edge in Edges)
            nearest = MathF.Min(nearest, edge.DistanceTo(place));
        return nearest;
    }

    // The lanes are read from the bots' priority points. Those with the same vertical position form a lane, which leaves each
    // base by the nearest gate.
    private void ReadLanes(List<PriorityPoint> points)
    {
        var farthest = points.Count == 0 ? 0 : points.Max(static point => point.BlueTeamWeight);
        foreach (var lane in points.Where(point => point.BlueTeamWeight > 0 && point.BlueTeamWeight < farthest).GroupBy(static point => point.VerticalPosition))
        {
            var way = lane.OrderBy(static point => point.BlueTeamWeight).Select(static point => Vector(point.Position)).ToList();
            foreach (var (own, atEnd) in new[] { (Bases[0], false), (Bases[1], true) })
            {
                var next = atEnd ? way[^1] : way[0];
                if (own.Gates.Length > 0)
                    way.Insert(atEnd ? way.Count : 0, own.Gates.MinBy(gate => Vector2.DistanceSquared(gate, next)));
                way.Insert(atEnd ? way.Count : 0, own.Nexus + new Vector2(own.Front * 3, 0));
            }
            Lanes.Add([.. way]);
        }
    }

    private static ArenaWall Read(StaticCollider collider)
    {
        var place = Vector(collider.Position);
        if (collider.Shape.Kind == ShapeKind.Circle)
        {
            var width = collider.Shape.CircleRadius.AsFloat * 2;
            return new(place, width, width, 0, true);
        }
        var size = Vector(collider.Shape.BoxExtents);
        var turn = collider.Rotation.AsFloat;
        return size.X >= size.Y ? new(place, size.X, size.Y, turn, false) : new(place, size.Y, size.X, turn + MathF.PI / 2, false);
    }

    private static ArenaZone Zone(ZoneData zone) => new(Vector(zone.Position), Vector(zone.Shape?.BoxExtents ?? default));

    private static Vector2[] Points(ObjectivePoint[] points) => Array.ConvertAll(points, Point);

    private static Vector2 Point(ObjectivePoint point) => Vector(point.Position);

    private static Vector2 Vector(FPVector2 point) => new(point.X.AsFloat, point.Y.AsFloat);
}
