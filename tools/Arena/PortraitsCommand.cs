using System.Numerics;
using Raylib_cs;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Camera = Thornmaw.Engine.Camera;
using Color = Thornmaw.Engine.Color;

namespace Thornmaw.Arena;

/// <summary>Takes pictures of all heroes in all their dresses, and of the maps from above, for the game's screens.</summary>
internal static class PortraitsCommand
{
    public const string Help = "[NAME...]: takes the pictures of heroes and maps anew that screens show";

    private const int Window = 1024;
    private const int Portrait = 256;

    // A map is put together from squares of this size, each with its own shadows.
    private const float Tile = 32;
    private const int TilePixels = 256;

    private static readonly string[] OfHeads = ["head", "jaw", "neck", "frill", "crest", "scarf"];

    public static int Run(string[] args)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(ConfigFlags.Msaa4xHint | ConfigFlags.HiddenWindow);
        Raylib.InitWindow(Window, Window, "Thornmaw");
        if (!Raylib.IsWindowReady())
            throw new IOException("No screen. Without one, put this before the command: xvfb-run -a");
        using (var renderer = new WorldRenderer())
        {
            foreach (var look in Directory.EnumerateFiles(Content.PathOf("looks"), "*.xml").Select(Path.GetFileNameWithoutExtension).Order())
                if ((args.Length == 0 || args.Contains(look)) && Resources.Load<SkinDataAsset>("looks/" + look) is { GraphicPrefab: not null } skin)
                    Save($"portraits/{look}.png", HeroPicture(renderer, skin));
            foreach (var scene in Directory.EnumerateFiles(Content.PathOf("scenes"), "*.xml"))
                if (File.ReadAllText(scene).Contains("<Arena", StringComparison.Ordinal)
                    && Path.GetFileNameWithoutExtension(scene) is var map && (args.Length == 0 || args.Contains(map)))
                    Save($"maps/{map}.jpg", MapPicture(renderer, map));
        }
        Raylib.CloseWindow();
        return 0;
    }

    private static SKBitmap HeroPicture(WorldRenderer renderer, SkinDataAsset skin)
    {
        Begin();
        var rig = skin.GraphicPrefab!.Instantiate(null);
        var surface = rig.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)!;
        if (skin.Body != "")
            surface.BodyName = skin.Body;
        rig.SetActive(true);
        rig.Transform.Rotation = Rotations.Euler(0, 152, 0);
        GameLoop.Step(0);
        GameLoop.Step(0.01f);

        var (low, high) = HeadOf(surface);
        var middle = (low + high) / 2;
        var eye = Eye();
        eye.FieldOfView = 20;
        var reach = MathF.Max(high.X - low.X, high.Y - low.Y) * 0.56f;
        eye.Transform.Position = middle + Vector3.Normalize(new(0, 0.22f, -1)) * (reach / MathF.Tan(10 * MathF.PI / 180) + (high.Z - low.Z) / 2);
        eye.Transform.Rotation = Rotations.Look(middle - eye.Transform.Position);
        Sun.Direction = Vector3.Normalize(new(-0.5f, 0.8f, -0.75f));

        // What differs between a white and a black background lets the background through.
        var (white, black) = (Shoot(renderer, eye, Color.White), Shoot(renderer, eye, new Color(0, 0, 0)));
        var picture = new SKBitmap(Window, Window, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        for (var y = 0; y < Window; y++)
            for (var x = 0; x < Window; x++)
            {
                var (light, dark) = (white.GetPixel(x, y), black.GetPixel(x, y));
                var opacity = Math.Clamp(255 - (light.Green - dark.Green), 0, 255);
                picture.SetPixel(x, y, opacity == 0
                    ? default
                    : new SKColor(Full(dark.Red, opacity), Full(dark.Green, opacity), Full(dark.Blue, opacity), (byte)opacity));
            }
        return picture.Resize(new SKImageInfo(Portrait, Portrait, SKColorType.Rgba8888, SKAlphaType.Unpremul),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));

        static byte Full(byte colour, int opacity) => (byte)Math.Min(colour * 255 / opacity, 255);
    }

    // Everything that belongs to the head, and a little of the shoulders.
    private static (Vector3 Low, Vector3 High) HeadOf(SkinnedMeshRenderer surface)
    {
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        var bones = surface.Body!.Bones;
        foreach (var corner in surface.Mesh!.Vertices)
        {
            if (!OfHeads.Any(part => bones[corner.Bone0].Name.StartsWith(part, StringComparison.Ordinal)))
                continue;
            var place = surface.Transform.TransformPoint(surface.Skeleton!.Carry(corner.Position, corner.Bone0));
            (low, high) = (Vector3.Min(low, place), Vector3.Max(high, place));
        }
        return (low, high);
    }

    private static SKBitmap MapPicture(WorldRenderer renderer, string name)
    {
        Begin();
        Scenes.Load(name);
        GameLoop.Step(0);
        GameLoop.Step(0.01f);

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
                    using var tile = Shoot(renderer, eye, eye.ClearColor);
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
        Devices.ScreenSize = new(Window, Window);
    }

    private static Camera Eye()
    {
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        Sun.Haze = eye.ClearColor;
        return eye;
    }

    private static SKBitmap Shoot(WorldRenderer renderer, Camera eye, Color background)
    {
        eye.ClearColor = background;
        Raylib.BeginDrawing();
        renderer.Draw();
        var file = Path.Combine(Path.GetTempPath(), $"thornmaw-{Guid.NewGuid():N}.png");
        Raylib.ExportImage(Raylib.LoadImageFromScreen(), file);
        Raylib.EndDrawing();
        var picture = SKBitmap.Decode(file);
        File.Delete(file);
        return picture;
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
