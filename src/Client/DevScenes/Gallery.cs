using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>One of each: marks on the ground, looks of particles, ribbons, pictures and highlighted bodies, for authors of effects.</summary>
internal static class Gallery
{
    public static void Fill()
    {
        var ground = new SceneObject("Ground", null, active: false).AddComponent<Ground>();
        ground.Strokes = [new(GroundKind.Paving, 17, new(-4, -4), new(4, -4)), new(GroundKind.Paving, 17, new(-4, 5), new(4, 5))];
        ground.SceneObject.SetActive(true);

        GroundMark[] marks = [GroundMark.Disc, GroundMark.Ring, GroundMark.Sector, GroundMark.Lane, GroundMark.Arrow, GroundMark.Shadow];
        for (var i = 0; i < marks.Length; i++)
        {
            var mark = new SceneObject(marks[i].ToString()).AddComponent<Projector>();
            mark.Transform.Position = new(i * 3 - 7.5f, 0, marks[i] is GroundMark.Lane or GroundMark.Arrow ? -5.8f : -4.6f);
            (mark.Mark, mark.Fill) = (marks[i], .6f);
            mark.Size = marks[i] is GroundMark.Lane or GroundMark.Arrow ? new(1.1f, 3) : new(2.6f);
            mark.Color = i == 5 ? new(.08f, .1f, .25f) : i % 2 == 0 ? new(1, .55f, .2f) : new(.3f, .8f, 1);
        }

        foreach (var (place, look) in Enum.GetValues<ParticleLook>().Where(static look => look != ParticleLook.Picture).Index())
        {
            var fountain = new SceneObject(look.ToString()).AddComponent<ParticleSystem>();
            fountain.Transform.Position = new(place * 1.5f - 9, .2f, -1);
            fountain.Transform.Rotation = Rotations.Euler(-90, 0, 0);
            (fountain.Look, fountain.Rate, fountain.Lifetime, fountain.StartSpeed) = (look, 14, new(.8f, 1), new(1.6f, 2.4f));
            (fountain.StartSize, fountain.Spin) = (new(.35f, .5f), new(-90, 90));
            (fountain.StartColor, fountain.OtherStartColor) = (new(1, .75f, .3f), new(1, .5f, .35f));
            if (look is ParticleLook.Flame or ParticleLook.Spark)
                (fountain.StartRotation, fountain.Spin) = (new(-20, 20), default);
            fountain.Advance(1.2f);
        }

        Body("duskraptor", -6.5f, null);
        Body("pyro", -3.5f, new(1, .92f, .1f));
        Body("dilophosaurus", -.5f, new(1, .3f, .3f));
        Ribbons();
        foreach (var (name, x) in ((string, float)[])[("icons/skull", 3.2f), ("icons/crown", 4.6f), ("icons/flame", 6)])
        {
            var picture = new SceneObject(name).AddComponent<SpriteRenderer>();
            picture.Transform.Position = new(x, 1.4f, 4.4f);
            (picture.Sprite, picture.Color) = (Sprite.Load(name), new(1, .85f, .4f));
        }

        var eye = new SceneObject("Eye") { Tag = "MainCamera" };
        eye.Transform.Position = new(0, 10.5f, -12);
        eye.Transform.Rotation = Rotations.Look(new Vector3(0, 0, -.6f) - eye.Transform.Position);
        eye.AddComponent<Camera>();
    }

    // The highlight is lit by a picture of a ball: what is bright on the ball is bright on the body.
    private static void Body(string name, float x, Color? flash)
    {
        var renderer = new SceneObject(name).AddComponent<SkinnedMeshRenderer>();
        renderer.BodyName = name;
        renderer.Transform.Position = new(x, 0, 4);
        renderer.Transform.Rotation = Rotations.Euler(0, 150, 0);
        if (flash is not { } color)
            return;
        renderer.Material.Shader = Shader.Highlight;
        renderer.Material.Color = color;
        renderer.Material.SetTexture("_MatCap", MatCap.Rim);
    }

    private static void Ribbons()
    {
        var line = new SceneObject("Line").AddComponent<LineRenderer>();
        for (var i = 0; i < 30; i++)
            line.Points.Add(new(2 + i * .16f, 1.2f + MathF.Sin(i * .5f) * .3f, 2.2f));
        (line.StartWidth, line.EndWidth, line.Glows) = (.3f, .05f, true);
        (line.StartColor, line.EndColor) = (new(.4f, .9f, 1), new(.4f, .4f, 1, 0));
        var dashes = new SceneObject("Dashes").AddComponent<LineRenderer>();
        dashes.Points.AddRange([new(2, .05f, .8f), new(5, .05f, 1.4f), new(8, .05f, .6f)]);
        (dashes.StartWidth, dashes.EndWidth, dashes.LiesFlat, dashes.StartColor, dashes.EndColor) = (.22f, .22f, true, new(1, .9f, .4f), new(1, .9f, .4f));
        dashes.Dashed = true;
    }
}
