using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>A corner of the jungle with everything that the engine can draw.</summary>
internal static class Showcase
{
    public static void Fill()
    {
        Land();
        Props();
        Figure("raptor", "", -2.2f, -1.2f, 62);
        Figure("raptor", "Crimson", 1.9f, .2f, -112);
        Figure("torcher", "", -5.2f, -2.6f, 68);
        Figure("torcher", "Scorch", 5, 2.4f, -118);
        Figure("raptor", "Crimson", 3.9f, -1.7f, -96, .6f);
        Figure("raptor", "Crimson", 5.2f, -.9f, -100, .6f);
        Eye();
    }

    private static void Eye()
    {
        var eye = new SceneObject("Eye") { Tag = "MainCamera" };
        eye.Transform.Position = new(0, 12.6f, -10.2f);
        eye.Transform.Rotation = Rotations.Look(new Vector3(0, .2f, .6f) - eye.Transform.Position);
        eye.AddComponent<Camera>();
    }

    private static void Land()
    {
        var ground = new SceneObject("Ground", null, active: false).AddComponent<Ground>();
        ground.Size = new(70, 50);
        ground.Strokes =
        [
            new(GroundKind.Path, 3.6f, new(-30, -14), new(-14, -7), new(-5, -2.5f), new(2, 0), new(5, 5), new(4, 12), new(10, 24)),
            new(GroundKind.Path, 2.6f, new(3, 1), new(10, -1), new(17, -6), new(34, -9)),
            new(GroundKind.Water, 4.2f, new(-35, 17), new(-20, 11), new(-11, 12.4f), new(-3, 9.2f), new(4, 9.4f), new(10, 6.4f), new(18, 7.6f), new(35, 1)),
            new(GroundKind.Water, 7, new Vector2(-15, 13)),
            new(GroundKind.Paving, 5.2f, new Vector2(-9, 2.8f)),
            new(GroundKind.Forest, 7, new(-20, 6), new(-12, 8.5f), new(-4, 14)),
            new(GroundKind.Forest, 6, new(12, 12), new(20, 12)),
            new(GroundKind.Forest, 5, new(-16, -12), new(-10, -12)),
        ];
        ground.SceneObject.SetActive(true);
        foreach (var (x, z, width, depth) in ((float, float, float, float)[])[(-.4f, 4.8f, 5.6f, 2.9f), (8.4f, -2.6f, 4.4f, 3.4f), (-6.6f, -6.4f, 5.2f, 3), (13, 3, 4, 3)])
        {
            var brush = new SceneObject("Brush", null, active: false);
            brush.Transform.Position = new(x, 0, z);
            brush.AddComponent<Brush>().Size = new(width, depth);
            brush.SetActive(true);
        }
    }

    private static void Props()
    {
        Prop("gate", -9, 2.8f, 20);
        foreach (var (x, z, size) in ((float, float, float)[])[(-5.4f, 6, 1.1f), (7.2f, -5.4f, .9f), (10.6f, 3.8f, 1.3f), (3.2f, 7.4f, 1), (-11, -4.6f, .8f), (1.4f, 7, .5f), (3.4f, -6.2f, .6f), (4.3f, -5.9f, .35f)])
            Prop("boulder", x, z, x * 40, size);
        foreach (var (x, z, size) in ((float, float, float)[])[(-10, 7.6f, 1.25f), (-4.4f, 10.4f, 1.4f), (-14, 5, 1.3f), (11.6f, 9.2f, 1.4f), (14.5f, 6, 1.2f), (6.4f, 10.6f, 1.3f), (12.2f, -.8f, 1.1f), (-13.5f, -1.4f, 1.2f), (-8, 12, 1.2f), (1.5f, 13, 1.5f), (17, -3, 1.2f), (-12.5f, -9, 1.2f)])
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

    private static void Figure(string body, string skin, float x, float z, float turn, float size = 1)
    {
        var figure = new SceneObject(body);
        figure.Transform.Position = new(x, 0, z);
        figure.Transform.Rotation = Rotations.Euler(0, turn, 0);
        figure.Transform.LocalScale = new(size);
        figure.AddComponent<SkinnedMeshRenderer>().Show(Bodies.Load(body), skin);
        figure.AddComponent<Tread>();
        var ring = new SceneObject("Ring", figure.Transform).AddComponent<Projector>();
        (ring.Mark, ring.Size, ring.Color) = (GroundMark.Ring, new(1.9f), skin == "" ? new(.35f, 1, .45f) : new(1, .25f, .2f));
    }
}
