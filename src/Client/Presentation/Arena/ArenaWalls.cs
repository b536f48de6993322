using System.Numerics;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Builds what stops heroes: ramparts beside gates, ridges in the wild, cliffs around the world.</summary>
internal static class ArenaWalls
{
    public static void Build(Props props, ArenaPlan plan)
    {
        foreach (var wall in plan.Walls)
        {
            if (wall.IsRound)
                Rock(props, wall);
            else if (OwnerOf(wall, plan) is { } home)
                Rampart(props, wall, home.Team);
            else if (wall.Length < 7)
                props.Put("log", wall.Middle, Degrees(wall), new Vector3(wall.Length / 5, wall.Thickness / 1.7f, wall.Thickness / 1.7f));
            else
                Ridge(props, wall);
        }
        foreach (var edge in plan.Edges)
            Cliff(props, edge);
    }

    // A wall that stands in line with a team's gates belongs to its base.
    private static ArenaBase? OwnerOf(ArenaWall wall, ArenaPlan plan) => Array.Find(plan.Bases, home => Array.Exists(home.Gates, gate =>
        MathF.Abs(Vector2.Dot(gate - wall.Middle, new(-wall.Along.Y, wall.Along.X))) < wall.Thickness / 2 && wall.DistanceTo(gate) < 6));

    private static void Rampart(Props props, ArenaWall wall, Team team)
    {
        var count = Math.Max(1, (int)MathF.Round(wall.Length / 3));
        var length = wall.Length / count;
        for (var i = 0; i < count; i++)
            props.Put("rampart", wall.Middle + wall.Along * (length * (i - (count - 1) / 2f)), Degrees(wall) + i % 2 * 180,
                new Vector3(length / 3.05f, props.Next(0.95f, 1.08f), wall.Thickness / 2.4f), team);
    }

    private static void Ridge(Props props, ArenaWall wall)
    {
        var count = Math.Max(2, (int)MathF.Round(wall.Length / 3));
        var length = wall.Length / count;
        var thickness = wall.Thickness / 3.1f;
        for (var i = 0; i < count; i++)
        {
            var along = length * (i - (count - 1) / 2f);
            var place = wall.Middle + wall.Along * along;
            // The ends are low, so that a ridge grows out of the ground.
            var height = float.Lerp(1.2f, 0.8f, MathF.Abs(along) / wall.Length * 2) * props.Next(0.9f, 1.15f);
            props.Put("ridge", place, Degrees(wall) + i % 2 * 180 + props.Next(-9, 9), new Vector3(length / 3.9f, height, thickness * props.Next(0.95f, 1.1f)));
            var side = new Vector2(-wall.Along.Y, wall.Along.X);
            // Trees stand on the south side: a crown hides the ground to the north of it, which is the ridge there.
            if (i % 2 == 1)
                props.Put(props.Pick("tree", "tree", "palm"), place - side * 0.7f, props.Next(0, 360), props.Next(0.95f, 1.15f));
            props.Put(props.Pick("fern", "fern", "bush", "mushroom"), place + side * (wall.Thickness / 2 + 0.25f)
                + wall.Along * props.Next(-1, 1), props.Next(0, 360), props.Next(0.6f, 0.95f));
            props.Put(props.Pick("fern", "bush", "fern"), place - side * (wall.Thickness / 2 + 0.25f)
                + wall.Along * props.Next(-1, 1), props.Next(0, 360), props.Next(0.6f, 0.95f));
        }
    }

    private static void Rock(Props props, ArenaWall wall)
    {
        var radius = wall.Thickness / 2;
        if (radius < 2.8f)
            props.Put("menhir", wall.Middle, props.Next(160, 200), new Vector3(radius / 1.55f, 1, radius / 1.55f));
        else
            props.Put("boulder", wall.Middle, props.Next(0, 360), new Vector3(radius / 1.15f, radius / 1.5f, radius / 1.15f));
        for (var i = 0; i < 5; i++)
        {
            var angle = props.Next(0, MathF.Tau);
            props.Put(props.Pick("fern", "fern", "mushroom"), wall.Middle + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (radius + 0.2f),
                props.Next(0, 360), props.Next(0.5f, 0.9f));
        }
    }

    private static void Cliff(Props props, ArenaWall edge)
    {
        // The camera looks from the south. The land falls away there, so that nothing stands between the camera and the heroes.
        var isNear = edge.Middle.Y < 0 && MathF.Abs(edge.Along.X) > 0.7f;
        var outwards = Vector2.Normalize(MathF.Abs(edge.Along.X) > 0.7f ? new(0, edge.Middle.Y) : new(edge.Middle.X, 0));
        var count = (int)(edge.Length / (isNear ? 3.6f : 4.4f));
        for (var i = 0; i < count; i++)
        {
            var place = edge.Middle + edge.Along * (edge.Length * ((i + 0.5f) / count - 0.5f)) + outwards * props.Next(-0.3f, 0.9f);
            // Crags stand well behind the face of the wall, however thin it is, so that nobody walks through their rocks.
            if (isNear)
                props.Put("ridge", place, props.Next(-20, 20) + i % 2 * 180, new Vector3(1.05f, props.Next(0.5f, 0.8f), 1.2f));
            else
                props.Put("crag", place + outwards * (3.2f - edge.Thickness / 2), props.Next(0, 360), new Vector3(1.05f, props.Next(0.55f, 0.95f), 1.05f));
            if (i % 2 == 0)
                props.Put(props.Pick("fern", "bush"), place - outwards * props.Next(2.2f, 2.7f), props.Next(0, 360), props.Next(0.7f, 1.1f));
        }
    }

    private static float Degrees(ArenaWall wall) => -wall.Turn * 180 / MathF.PI;
}
