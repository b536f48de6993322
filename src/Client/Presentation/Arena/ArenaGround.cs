using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Paints the ground of an arena: trodden lanes, clearings, paved squares, dark soil below the jungle.</summary>
internal static class ArenaGround
{
    private const float Margin = 14;

    public static Ground Paint(Transform parent, ArenaPlan plan, List<GroundStroke> own)
    {
        var ground = new SceneObject("Ground", parent, active: false).AddComponent<Ground>();
        ground.Size = (plan.Reach + new Vector2(Margin)) * 2;
        // Heroes can wade through the water anywhere: it is hip-deep in the river and ankle-deep in a ford.
        (ground.Depth, ground.WaterLevel) = (0.75f, 0.09f);
        ground.Strokes = [.. own, .. Lanes(plan), .. Clearings(plan), .. Squares(plan), .. Soil(plan)];
        ground.SceneObject.SetActive(true);
        foreach (var brush in plan.Brush)
            Grow(parent, brush);
        return ground;
    }

    private static IEnumerable<GroundStroke> Lanes(ArenaPlan plan)
    {
        foreach (var lane in plan.Lanes)
            yield return new(GroundKind.Path, 5, lane);
        foreach (var home in plan.Bases)
            yield return new(GroundKind.Path, 5.5f, home.Hall.Middle, home.Nexus);
    }

    private static IEnumerable<GroundStroke> Clearings(ArenaPlan plan)
    {
        foreach (var camp in plan.Camps)
        {
            yield return new(GroundKind.Path, camp.HasBeasts ? 7 : 4, camp.Place);
            yield return Trail(plan, camp.Place, 2.4f);
        }
        yield return new(GroundKind.Path, 15, plan.Lair);
        yield return Trail(plan, plan.Lair, 5);
    }

    // The shortest way to a lane that no wall crosses, a little crooked as beasts walk.
    private static GroundStroke Trail(ArenaPlan plan, Vector2 from, float width)
    {
        var to = plan.Lanes.SelectMany(static lane => PlacesAlong(lane, 12))
            .OrderBy(place => Vector2.DistanceSquared(place, from))
            .FirstOrDefault(place => PlacesAlong([from, place], 8).All(step => plan.DistanceToWalls(step) > 0.8f), from);
        var way = to - from;
        return new(GroundKind.Path, width, from, from + way / 2 + new Vector2(-way.Y, way.X) * 0.1f, to);
    }

    /// <summary>Points along a line, this many from each corner to the next.</summary>
    private static IEnumerable<Vector2> PlacesAlong(Vector2[] line, int steps)
    {
        for (var i = 0; i < line.Length - 1; i++)
            for (var step = 0; step < steps; step++)
                yield return Vector2.Lerp(line[i], line[i + 1], step / (float)steps);
        yield return line[^1];
    }

    private static IEnumerable<GroundStroke> Squares(ArenaPlan plan)
    {
        foreach (var home in plan.Bases)
        {
            yield return new(GroundKind.Paving, 13, home.Nexus);
            yield return new(GroundKind.Paving, 9, home.Generator);
            // Built from strips, because a single stroke has round ends, and the paving shows how far the healing reaches.
            var half = home.Hall.Size / 2 - Vector2.One;
            for (var x = -half.X; x <= half.X; x += 1)
                yield return new(GroundKind.Paving, 2, home.Hall.Middle + new Vector2(x, -half.Y), home.Hall.Middle + new Vector2(x, half.Y));
            foreach (var gate in home.Gates)
                yield return new(GroundKind.Paving, 6.5f, gate - new Vector2(1, 0), gate + new Vector2(1, 0));
        }
    }

    private static IEnumerable<GroundStroke> Soil(ArenaPlan plan)
    {
        foreach (var wall in plan.Walls.Concat(plan.Edges))
        {
            var half = wall.Along * MathF.Max(wall.Length - wall.Thickness, 0.1f) / 2;
            yield return new(GroundKind.Forest, wall.Thickness + 2.6f, wall.Middle - half, wall.Middle + half);
        }
    }

    private static void Grow(Transform parent, ArenaWall area)
    {
        var brush = new SceneObject("Brush", parent, active: false);
        brush.Transform.Position = new(area.Middle.X, 0, area.Middle.Y);
        brush.Transform.Rotation = Rotations.Euler(0, -area.Turn * 180 / MathF.PI, 0);
        brush.AddComponent<Brush>().Size = new(area.Length, area.Thickness);
        brush.SetActive(true);
    }
}
