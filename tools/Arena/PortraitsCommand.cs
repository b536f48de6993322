using System.Numerics;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Takes the game's own pictures of heroes in all their skins, of chests, and of maps from above.</summary>
internal static class PortraitsCommand
{
    public const string Help = "[NAME...]: takes the pictures of heroes, chests and maps anew that screens show";

    private const int Side = 1024;
    private const int Portrait = 512;
    private const float HeroFieldOfView = 14;

    // A full figure is cut from the window with a ratio of 3:4, and saved this high.
    private const int FigureWidth = Side * 3 / 4;
    private const int FigureHeight = 800;

    // A map is put together from squares of this size, each with its own shadows.
    private const float Tile = 32;
    private const int TilePixels = 256;

    private static readonly Color NoSide = new(0.72f, 0.66f, 0.52f);

    public static int Run(string[] args)
    {
        var unknown = args.ToHashSet();
        using var studio = new Studio(Side, Side);
        foreach (var look in Directory.EnumerateFiles(Content.PathOf("looks"), "*.xml").Select(Path.GetFileNameWithoutExtension).Order())
            if (Resources.Load<SkinDataAsset>("looks/" + look) is { GraphicPrefab: not null } skin && IsWanted(look!))
                SaveHero(studio, look!, skin);
        foreach (var chest in Enum.GetNames<ChestRarity>().Select(static name => name.ToLowerInvariant()))
            if (IsWanted(chest))
                Save($"chests/{chest}.png", ChestPicture(studio, chest));
        foreach (var scene in Directory.EnumerateFiles(Content.PathOf("scenes"), "*.xml"))
            if (File.ReadAllText(scene).Contains("<Arena", StringComparison.Ordinal)
                && Path.GetFileNameWithoutExtension(scene) is var map && IsWanted(map))
                Save($"maps/{map}.jpg", MapPicture(studio, map));
        return unknown.Count == 0 ? 0
            : throw new ArgumentException($"Not understood: {string.Join(' ', unknown)}\nUsage: arena portraits {Help}");

        bool IsWanted(string name) => args.Length == 0 || unknown.Remove(name);
    }

    private static void SaveHero(Studio studio, string name, SkinDataAsset skin)
    {
        Begin();
        var rig = skin.GraphicPrefab!.Instantiate(null);
        var surface = rig.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)!;
        if (skin.Body != "")
            surface.BodyName = skin.Body;
        rig.SetActive(true);
        rig.Transform.Rotation = Rotations.Euler(0, 153, 0);
        rig.GetComponent<Animator>()!.SetBool("Stage", true);
        for (var frame = 0; frame < 8; frame++)
            GameLoop.Step(0.05f);
        var eye = Eye();
        (eye.FieldOfView, eye.CloseUp) = (HeroFieldOfView, true);

        // All portraits show the head in the same size, with the eyes at the same height.
        var (eyes, crown, chin) = ((Point("lid.R") + Point("lid.L")) / 2, Point("crown"), Point("chin"));
        var height = Vector3.Distance(crown, chin) * 1.72f;
        Aim(eye, eyes with { X = (crown.X + chin.X) / 2, Y = eyes.Y - height * 0.06f }, height);
        Save($"portraits/{name}.png", CutOut(studio, eye, Side, Portrait));

        // Turned further to the front, or a long tail would leave the figure small.
        rig.Transform.Rotation = Rotations.Euler(0, 161, 0);
        var places = surface.Mesh!.Vertices.Select(vertex => Posed(vertex.Position, vertex.Bone0)).ToList();
        var (low, high) = (places.Aggregate(Vector3.Min), places.Aggregate(Vector3.Max));
        height = MathF.Max(high.Y, (high.X - low.X) * 1.06f * Side / FigureWidth) * 1.1f;
        Aim(eye, new((low.X + high.X) / 2, height * 0.45f, 0), height);
        Save($"portraits/full/{name}.png", CutOut(studio, eye, FigureWidth, FigureHeight));

        Vector3 Posed(Vector3 place, int bone) => surface.Transform.TransformPoint(surface.Skeleton!.Carry(place, bone));

        Vector3 Point(string bone) => surface.Body!.BoneIndex(bone) is >= 0 and var index
            ? Posed(surface.Body.Bones[index].Position, index)
            : throw new InvalidDataException($"The body of '{name}' has no '{bone}': a portrait needs its eyes and the points crown and chin.");
    }

    private static SKBitmap ChestPicture(Studio studio, string rarity)
    {
        Begin();
        var chest = new SceneObject("Chest");
        chest.AddComponent<MeshRenderer>().BodyName = $"reward-chest-{rarity}";
        chest.Transform.Rotation = Rotations.Euler(-12, 0, 0) * Rotations.Euler(0, 160, 0);
        var eye = Eye();
        eye.FieldOfView = HeroFieldOfView;
        eye.SceneObject.AddComponent<CloseUpCamera>();
        Aim(eye, new(0, 0.78f, 0), 2.65f);
        return CutOut(studio, eye, Side, Portrait);
    }

    /// <summary>Puts the camera where it sees so many metres from top to bottom around a place.</summary>
    private static void Aim(Camera eye, Vector3 middle, float height)
    {
        eye.Transform.Position = middle + Vector3.Normalize(new(0, 0.1f, -1)) * (height / 2 / MathF.Tan(HeroFieldOfView * MathF.PI / 360));
        eye.Transform.Rotation = Rotations.Look(middle - eye.Transform.Position);
    }

    /// <summary>The middle columns of the window without their background, scaled to a height.</summary>
    private static SKBitmap CutOut(Studio studio, Camera eye, int columns, int height)
    {
        // The more a pixel differs between a white and a black background, the more transparent it is.
        using var white = Shoot(studio, eye, Color.White);
        using var black = Shoot(studio, eye, new Color(0, 0, 0));
        var (overWhite, overBlack, pixels) = (white.Pixels, black.Pixels, new SKColor[columns * Side]);
        for (var i = 0; i < pixels.Length; i++)
        {
            var source = i / columns * Side + (Side - columns) / 2 + i % columns;
            var dark = overBlack[source];
            var opacity = Math.Clamp(255 - (overWhite[source].Green - dark.Green), 0, 255);
            if (opacity > 0)
                pixels[i] = new SKColor(Full(dark.Red, opacity), Full(dark.Green, opacity), Full(dark.Blue, opacity), (byte)opacity);
        }
        using var picture = new SKBitmap(columns, Side) { Pixels = pixels };
        return picture.Resize(new SKImageInfo(columns * height / Side, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));

        static byte Full(byte colour, int opacity) => (byte)Math.Min(colour * 255 / opacity, 255);
    }

    private static SKBitmap MapPicture(Studio studio, string name)
    {
        Begin();
        Scenes.Load(name);
        GameLoop.Step(0);
        while (Objects.Find<Client.Arena>()!.IsBuilding)
            GameLoop.Step(0.01f);
        // A roof would hide what lies below it.
        foreach (var hall in Objects.FindAll<HangarView>())
            hall.topHalf?.SetActive(false);
        GameLoop.Step(0.01f);
        // Which side is blue depends on who plays.
        SidePaint.Apply(Objects.Find<Client.Arena>()!.SceneObject, NoSide);
        foreach (var light in Objects.FindAll<Projector>())
            light.Enabled = false;

        var size = Ground.Current!.Size;
        var (columns, rows) = ((int)MathF.Ceiling(size.X / Tile), (int)MathF.Ceiling(size.Y / Tile));
        var eye = Eye();
        (eye.Orthographic, eye.OrthographicSize, eye.Far) = (true, Tile / 2, 80);
        eye.Transform.Rotation = Rotations.Euler(90, 0, 0);
        using var whole = new SKBitmap(columns * TilePixels, rows * TilePixels);
        using (var canvas = new SKCanvas(whole))
            for (var row = 0; row < rows; row++)
                for (var column = 0; column < columns; column++)
                {
                    eye.Transform.Position = new((column + 0.5f - columns / 2f) * Tile, 24, (rows / 2f - row - 0.5f) * Tile);
                    using var tile = Shoot(studio, eye, eye.ClearColor);
                    canvas.DrawBitmap(tile, new SKRect(column, row, column + 1, row + 1).Scaled(TilePixels),
                        new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
                }
        var scale = TilePixels / Tile;
        var picture = new SKBitmap((int)(size.X * scale / 2), (int)(size.Y * scale / 2));
        using var cut = new SKCanvas(picture);
        var (left, top) = ((whole.Width - size.X * scale) / 2, (whole.Height - size.Y * scale) / 2);
        cut.DrawBitmap(whole, new SKRect(left, top, whole.Width - left, whole.Height - top), new SKRect(0, 0, picture.Width, picture.Height),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return picture;
    }

    private static void Begin()
    {
        GameLoop.Reset();
        Devices.ScreenSize = new(Side, Side);
    }

    private static Camera Eye()
    {
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        Sun.Haze = eye.ClearColor;
        return eye;
    }

    private static SKBitmap Shoot(Studio studio, Camera eye, Color background)
    {
        eye.ClearColor = background;
        return studio.Shoot();
    }

    private static SKRect Scaled(this SKRect rect, float scale) => new(rect.Left * scale, rect.Top * scale, rect.Right * scale, rect.Bottom * scale);

    private static void Save(string name, SKBitmap picture)
    {
        var path = Content.PathOf(name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = File.Create(path);
        picture.Encode(file, name.EndsWith(".jpg", StringComparison.Ordinal) ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, 88);
        Console.WriteLine($"Saved {name}, {file.Length / 1024} kB");
        picture.Dispose();
    }
}
