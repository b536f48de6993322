using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>
/// A corner of the jungle with everything that the engine can draw: beasts and hunters run, strike and fall. The player
/// steers one of them; the camera has three heights on the keys 1 to 3.
/// </summary>
internal static class Showcase
{
    private const int Blue = 1;
    private const int Red = 2;

    public static void Fill(int height)
    {
        DevScenes.Fighter.ForgetAll();
        Effects.ForgetAll();
        Land();
        Props();
        var hero = Fighter("duskraptor", "", "beast", Blue, -2.6f, -1.4f);
        hero.SceneObject.AddComponent<PlayerSteering>();
        Fighter("pyro", "", "human", Blue, -6.4f, -3.4f).Reach = 4.5f;
        Fighter("sentinel", "", "fourlegs", Blue, -7.4f, -.6f);
        Fighter("carnotaurus", "", "beast", Red, 4.4f, 1.6f);
        Fighter("tracker", "", "human", Red, 6.4f, 4).Reach = 6.5f;
        Fighter("dilophosaurus", "", "beast", Red, 6.2f, -.4f).Reach = 5;
        Effects.Pollen();
        FogOfWar.ShowTeam(Blue);
        Eye(hero.Transform, height).AddComponent<Portrait>().Hero = hero.Transform;
    }

    /// <summary>Sixty figures and two thousand particles, to measure a full frame.</summary>
    public static void FillCrowd()
    {
        Land();
        Props();
        string[] bodies = ["duskraptor", "pyro", "sentinel", "carnotaurus", "tracker", "dilophosaurus"];
        string[] animators = ["beast", "human", "fourlegs", "beast", "human", "beast"];
        for (var i = 0; i < 60; i++)
        {
            var figure = Figure(bodies[i % 6], "", animators[i % 6], i % 2 + 1, i % 10 * 1.8f - 8, i / 10 * 1.7f - 5);
            figure.AddComponent<Marcher>();
            figure.SetActive(true);
        }
        Effects.Fountain(2000);
        FogOfWar.ShowTeam(Blue);
        Eye(null, height: 1);
    }

    private static SceneObject Eye(Transform? hero, int height)
    {
        var eye = new SceneObject("Eye", null, active: false) { Tag = "MainCamera" };
        eye.AddComponent<Camera>();
        eye.AddComponent<AudioListener>();
        var follower = eye.AddComponent<FollowingEye>();
        (follower.Hero, follower.Height) = (hero, height);
        eye.SetActive(true);
        return eye;
    }

    private static Fighter Fighter(string body, string skin, string animator, int team, float x, float z)
    {
        var figure = Figure(body, skin, animator, team, x, z);
        var fighter = figure.AddComponent<Fighter>();
        fighter.Team = team;
        figure.SetActive(true);
        return fighter;
    }

    private static SceneObject Figure(string body, string skin, string animator, int team, float x, float z)
    {
        var figure = new SceneObject(body, null, active: false);
        figure.Transform.Position = new(x, 0, z);
        figure.Transform.Rotation = Rotations.Euler(0, team == Blue ? 70 : -110, 0);
        figure.AddComponent<SkinnedMeshRenderer>().Show(Bodies.Load(body), skin);
        figure.AddComponent<Animator>().Controller = AnimatorController.Load(animator);
        figure.AddComponent<Tread>().Radius = body == "carnotaurus" ? 1.2f : .8f;
        var ring = new SceneObject("Ring", figure.Transform).AddComponent<Projector>();
        (ring.Mark, ring.Size) = (GroundMark.Ring, new(body is "carnotaurus" or "sentinel" ? 2.6f : 1.9f));
        ring.Color = team == Blue ? new(.35f, 1, .45f) : new(1, .25f, .2f);
        return figure;
    }

    private static void Land()
    {
        var ground = new SceneObject("Ground", null, active: false).AddComponent<Ground>();
        ground.Size = new(70, 50);
        ground.Strokes =
        [
            new(GroundKind.Path, 3.6f, new(-30, -14), new(-14, -7), new(-5, -2.5f), new(2, 0), new(5, 5), new(4, 12), new(10, 24)),
            new(GroundKind.Path, 2.6f, new(3, 1), new(10, -1), new(17, -6), new(34, -9)),
            new(GroundKind.Path, 5.5f, new Vector2(1, .5f)),
            new(GroundKind.Water, 4.2f, new(-35, 17), new(-20, 11), new(-11, 12.4f), new(-3, 9.2f), new(4, 9.4f), new(10, 6.4f), new(18, 7.6f), new(35, 1)),
            new(GroundKind.Water, 7, new Vector2(-15, 13)),
            new(GroundKind.Paving, 5.2f, new Vector2(-9, 2.8f)),
            new(GroundKind.Forest, 7, new(-20, 6), new(-12, 8.5f), new(-4, 14)),
            new(GroundKind.Forest, 6, new(12, 12), new(20, 12)),
            new(GroundKind.Forest, 5, new(-16, -12), new(-10, -12)),
        ];
        ground.SceneObject.SetActive(true);
        foreach (var (x, z, width, depth) in ((float, float, float, float)[])[(-.6f, 5.2f, 5.6f, 2.9f),
            (8.8f, -4.2f, 4.4f, 3.4f), (-6.6f, -7.2f, 5.2f, 3), (13, 3, 4, 3)])
        {
            var brush = new SceneObject("Brush", null, active: false);
            brush.Transform.Position = new(x, 0, z);
            brush.AddComponent<Brush>().Size = new(width, depth);
            brush.SetActive(true);
        }
    }

    private static void Props()
    {
        Prop("nexus", -9, 2.8f, 20);
        foreach (var (x, z, size) in ((float, float, float)[])[(-5.2f, 6.4f, 1.1f), (5.8f, -6.6f, .9f), (10.6f, 3.8f, 1.3f),
            (-11, -4.6f, .8f), (2.8f, 7.2f, .5f), (3.4f, -7, .6f), (4.3f, -6.7f, .35f), (-14.5f, -1.5f, 1.2f)])
            Prop("boulder", x, z, x * 40, size);
        foreach (var (x, z, size) in ((float, float, float)[])[(-10.5f, 8, 1.25f), (-4.4f, 12.4f, 1.4f), (-15, 4.6f, 1.3f), (11.6f, 10.2f, 1.4f),
            (15.5f, 6, 1.2f), (7, 11.6f, 1.3f), (13.2f, -1.8f, 1.1f), (-9, 14, 1.2f), (1.5f, 14, 1.5f), (17, -4, 1.2f), (-12.5f, -10, 1.2f), (0, -11, 1.1f)])
            Prop("tree", x, z, x * 70, size);
    }

    private static void Prop(string body, float x, float z, float turn, float size = 1)
    {
        var prop = new SceneObject(body);
        prop.Transform.Position = new(x, 0, z);
        prop.Transform.Rotation = Rotations.Euler(0, turn, 0);
        prop.Transform.LocalScale = new(size);
        prop.AddComponent<MeshRenderer>().BodyName = body;
    }
}
