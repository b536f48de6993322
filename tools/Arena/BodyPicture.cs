using System.Diagnostics;
using System.Numerics;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>A turntable: one body from four sides, then from the height of the game's camera, in each of its skins.</summary>
internal static class BodyPicture
{
    public const string Help = "FILE.body [OUT.png] [ANIMATOR/CLIP]: a body from all sides and its skins, or the moments of a movement";

    private const int Width = 1800;
    private const int Height = 1000;

    public static int Run(string[] args)
    {
        var clock = Stopwatch.StartNew();
        var body = Bodies.Read(args[0]);
        var output = args.Length > 1 ? args[1] : Path.ChangeExtension(Path.GetFileName(args[0]), ".png");
        Console.WriteLine(
            $"{body.Mesh.Vertices.Length} vertices ({body.Mesh.Within(0.012f).Vertices.Length} as a match shows it), "
            + $"{body.Mesh.Indices.Length / 3} triangles, {body.Bones.Count} bones, {clock.ElapsedMilliseconds} ms");

        using var studio = new Studio(Width, Height);
        SetUp(body, args.Length > 2 ? args[2].Split('/') : []);
        GameLoop.Step(0);
        using (var picture = studio.Shoot())
        using (var file = File.Create(output))
            picture.Encode(file, SKEncodedImageFormat.Png, 100);
        Console.WriteLine($"Saved {Path.GetFullPath(output)}");
        return 0;
    }

    private static void SetUp(Body body, string[] movement)
    {
        var size = body.Mesh.Highest - body.Mesh.Lowest;
        var height = size.Y;
        var span = MathF.Max(MathF.Max(size.X, size.Z) * 0.95f, height * 0.75f);
        Floor(MathF.Min(span * 8, 60));

        if (movement.Length == 2)
            Move(body, movement[0], movement[1], span, -span * 1.3f - height * 0.6f);
        else
            Turn(body, span, -span * 1.3f - height * 0.6f);

        var eye = new SceneObject("Eye");
        var camera = eye.AddComponent<Camera>();
        (camera.FieldOfView, camera.Far, camera.CloseUp) = (20, 1000, body.BoneIndex("lid.R") >= 0);
        var middle = new Vector3(0, height * 0.4f, -span * 0.6f - height * 0.3f);
        var distance = MathF.Max(span * 4.9f / 1.8f, height * 1.3f + span * 1.4f) / 2 / MathF.Tan(10 * MathF.PI / 180);
        eye.Transform.Position = middle + Vector3.Normalize(new(0, 0.7f, -1)) * distance;
        eye.Transform.Rotation = Rotations.Look(middle - eye.Transform.Position);
        Sun.Direction = Vector3.Normalize(new(0.6f, 0.95f, -0.5f));
        Sun.Haze = camera.ClearColor;
    }

    private static void Turn(Body body, float span, float front)
    {
        float[] turns = [150, 90, 180, 0, -60];
        for (var i = 0; i < turns.Length; i++)
            Stand(body, "", new((i - 2) * span, 0, 0), turns[i]);
        var skins = body.Skins.Prepend("").ToArray();
        for (var i = 0; i < skins.Length; i++)
            Stand(body, skins[i], new((i - (skins.Length - 1) / 2f) * span * 1.1f, 0, front), 150 + 40 * (i % 3 - 1));
    }

    private static void Move(Body body, string animator, string clip, float span, float front)
    {
        for (var i = 0; i < 10; i++)
        {
            var player = Stand(body, "", new((i % 5 - 2) * span, 0, i < 5 ? 0 : front), 115).AddComponent<ClipPlayer>();
            player.Clips = AnimatorController.Load(animator);
            if (!player.Clips.Clips.ContainsKey(clip))
                throw new ArgumentException($"'{animator}' has no clip '{clip}', only {string.Join(", ", player.Clips.Clips.Keys)}.");
            player.Sample(clip, i / 10f);
        }
    }

    private static SceneObject Stand(Body body, string skin, Vector3 place, float turn)
    {
        var stand = new SceneObject(body.Name);
        stand.Transform.Position = place;
        stand.Transform.Rotation = Rotations.Euler(0, turn, 0);
        stand.AddComponent<SkinnedMeshRenderer>().Show(body, skin);
        return stand;
    }

    private static void Floor(float reach)
    {
        var floor = new SceneObject("Floor", null, active: false).AddComponent<Ground>();
        floor.Size = new(reach, reach);
        floor.Strokes = [new(GroundKind.Paving, reach * 3, Vector2.Zero)];
        floor.SceneObject.SetActive(true);
    }
}
