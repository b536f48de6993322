using System.Numerics;

namespace Thornmaw.Client;

/// <summary>Furnishes the bases: towers beside the gates, banners along the way, crystals around the heart.</summary>
internal static class ArenaHomes
{
    // A gate is as wide as its door.
    private const float HalfDoor = 4;

    public static void Build(Props props, ArenaPlan plan)
    {
        foreach (var home in plan.Bases)
        {
            foreach (var gate in home.Gates)
                foreach (var side in (float[])[-1, 1])
                {
                    props.Put("gate-tower", gate + new Vector2(0, side * (HalfDoor + 0.9f)), props.Next(-8, 8), new Vector3(0.85f, 0.9f, 0.85f), home.Team);
                    props.Put("banner", gate + new Vector2(home.Front * 2.2f, side * (HalfDoor + 0.7f)), home.Front > 0 ? 0 : 180, 0.9f, home.Team);
                }
            foreach (var side in (float[])[-1, 1])
            {
                for (var i = 0; i < 3; i++)
                    props.Put("banner", Vector2.Lerp(home.Spawn, home.Nexus, 0.25f + i * 0.25f) + new Vector2(0, side * 4.2f), 0, 0.55f, home.Team);
                props.Put("crystals", home.Nexus + new Vector2(-home.Front * 3.5f, side * 6.6f), props.Next(0, 360), 1.3f, home.Team);
                props.Put("crystals", home.Nexus + new Vector2(home.Front * 5.5f, side * 5.6f), props.Next(0, 360), 0.9f, home.Team);
                props.Put("crystals", home.Generator + new Vector2(-home.Front * 2.6f, side * 4.4f), props.Next(0, 360), 0.8f, home.Team);
                props.Put("gate-tower", home.Spawn + new Vector2(-home.Front * 3.5f, side * 10), 0, 0.8f, home.Team);
            }
        }
    }
}
