using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Furnishes the bases: towers beside the gates, crystals around the nexus, and the hall in which heroes heal.</summary>
internal static class ArenaHomes
{
    // Metres from the middle of a gate to either end.
    private const float HalfDoor = 4;

    // Metres from one post of a hall to the next.
    private const float Bay = 5;

    // Metres from the posts of a hall to its heroes that leave room for the whole roof.
    private const float RoofRoom = 7.1f;

    public static void Build(Props props, ArenaPlan plan, Transform parent)
    {
        foreach (var home in plan.Bases)
        {
            foreach (var side in (float[])[-1, 1])
            {
                foreach (var gate in home.Gates)
                {
                    props.Put("gate-tower", gate + new Vector2(0, side * (HalfDoor + 0.9f)), props.Next(-8, 8), new Vector3(0.85f, 0.9f, 0.85f), home.Team);
                    props.Put("banner", gate + new Vector2(home.Front * 2.2f, side * (HalfDoor + 0.7f)), home.Front > 0 ? 0 : 180, 0.9f, home.Team);
                }
                Crystals(home.Nexus + new Vector2(-home.Front * 3.5f, side * 6.6f), 1.3f, home.Team);
                Crystals(home.Nexus + new Vector2(home.Front * 5.5f, side * 5.6f), 0.9f, home.Team);
                Crystals(home.Generator + new Vector2(-home.Front * 2.6f, side * 4.4f), 0.8f, home.Team);
                props.Put("banner", home.Hall.Middle + new Vector2(home.Front, side) * home.Hall.Size / 2, home.Front > 0 ? 0 : 180, 0.9f, home.Team);
            }
            props.Put("plaza", home.Nexus, 0, new Vector3(2.4f, 1, 2.4f), home.Team);
            props.Put("plaza", home.Generator, 0, new Vector3(1.6f, 1, 1.6f), home.Team);
            foreach (var spawn in home.Spawns)
                props.Put("spawn-ring", spawn, 0, 1, home.Team);
            Hall(props, home, parent);
        }

        void Crystals(Vector2 place, float size, Team team)
        {
            var light = props.Put("crystals", place, props.Next(0, 360), size, team).AddComponent<Projector>();
            (light.Mark, light.Size) = (GroundMark.Light, new(7, 7));
        }
    }

    // The roof ends behind the spawn points: it is visible during the intro, and must not hide the heroes.
    private static void Hall(Props props, ArenaBase home, Transform parent)
    {
        var (middle, size) = home.Hall;
        var back = middle - new Vector2(home.Front * (size.X / 2 + 0.6f), 0);
        var (bays, turn) = ((int)(size.Y / Bay), home.Front * 90);
        var depth = home.Spawns.Select(spawn => MathF.Abs(spawn.X - back.X) / RoofRoom).Append(1).Min();
        var hall = new SceneObject("Hall", parent, active: false);
        var roof = new SceneObject("Roof", hall.Transform);
        for (var i = 0; i <= bays; i++)
        {
            var post = back + new Vector2(0, (i - bays / 2f) * Bay);
            props.Put("hall-post", post, turn, 1, home.Team);
            if (i < bays)
                props.Put("hall-roof", post + new Vector2(0, Bay / 2), turn, new Vector3(1, 1, depth), home.Team).Transform.SetParent(roof.Transform);
        }
        var view = hall.AddComponent<HangarView>();
        // Seen from the south, the roof also hides heroes who stand just north of it.
        (view.minBoundsCorner, view.maxBoundsCorner, view.topHalf) = (middle - size / 2, middle + size / 2 + new Vector2(0, 4.5f), roof);

        var healing = Resources.Load<SceneObject>("effects/Healing")!.Instantiate(hall.Transform).Transform;
        (healing.LocalPosition, healing.LocalScale) = (new(middle.X, 0, middle.Y), new(size.X, 1, size.Y));
        hall.SetActive(true);
    }
}
