using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Draws the interface of a scene or template file. Needs no window.</summary>
internal static class ScreenPicture
{
    public const string Help =
        "FILE.xml [OUT.png] [--size 1920x1080] [--after SECONDS] [--press NAME]: the interface of a scene or template; with "
        + "theme.xml, all that the theme offers";

    private const float FrameTime = 1 / 60f;

    public static int Run(string[] args)
    {
        var (output, size, seconds, press) = (Path.ChangeExtension(Path.GetFileName(args[0]), ".png"), new Vector2(1920, 1080), 0.5f, "");
        if (Path.GetFileName(args[0]) == "theme.xml")
            size.Y = 2160;
        for (var i = 1; i < args.Length; i++)
        {
            if (!args[i].StartsWith("--", StringComparison.Ordinal))
                output = args[i];
            else if (i + 1 == args.Length)
                throw new ArgumentException($"{args[i]} needs a value. arena picture {Help}");
            else if (args[i] == "--after")
                seconds = float.Parse(args[++i], CultureInfo.InvariantCulture);
            else if (args[i] == "--press")
                press = args[++i];
            else if (args[i] == "--size" && args[++i].Split('x') is [var width, var height])
                size = new(int.Parse(width, CultureInfo.InvariantCulture), int.Parse(height, CultureInfo.InvariantCulture));
            else
                throw new ArgumentException($"Not understood: {args[i]}. arena picture {Help}");
        }
        Devices.ScreenSize = size;
        Open(args[0]);
        Run(seconds);
        foreach (var name in press.Split(',', StringSplitOptions.RemoveEmptyEntries))
            Press(name);
        Save(output, size);
        Console.WriteLine($"Saved {Path.GetFullPath(output)}");
        return 0;
    }

    private static void Open(string file)
    {
        var name = Path.ChangeExtension(Path.GetRelativePath(Content.Folder, Path.GetFullPath(file)), null).Replace('\\', '/');
        if (name == "theme")
        {
            ThemePicture.Fill();
            return;
        }
        if (name.StartsWith("scenes/", StringComparison.Ordinal))
        {
            Scenes.Load(name["scenes/".Length..]);
            return;
        }
        var template = Resources.Load<SceneObject>(name)
            ?? throw new ArgumentException($"{file} is no scene or template in the content folder {Content.Folder}.");
        var screen = new SceneObject("Screen");
        screen.AddComponent<Canvas>();
        screen.AddComponent<GraphicRaycaster>();
        new SceneObject("Events").AddComponent<EventSystem>();
        template.Instantiate(screen.Transform).SetActive(true);
    }

    private static void Run(float seconds)
    {
        for (var time = 0f; time <= seconds; time += FrameTime)
            GameLoop.Step(FrameTime);
    }

    private static void Press(string name)
    {
        var target = Objects.FindAll<RectTransform>().Find(rect => rect.Name == name)
            ?? throw new ArgumentException($"Nothing on the screen is called '{name}'.");
        Devices.MoveMouse(target.ScreenRect.Center);
        Run(0.1f);
        Devices.PressMouse();
        Run(0.1f);
        Devices.ReleaseMouse();
        Run(0.5f);
    }

    private static void Save(string output, Vector2 size)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)size.X, (int)size.Y));
        // In the game, the world shows through the interface's translucent panels. Here a gradient takes its place.
        using (var ground = new SKPaint())
        {
            ground.Shader = SKShader.CreateRadialGradient(new(size.X * 0.6f, size.Y * 0.3f), size.X * 0.8f,
                [new SKColor(0x5F, 0xB4, 0x8A), new SKColor(0x2C, 0x6E, 0x7C), new SKColor(0x1C, 0x35, 0x55)], null, SKShaderTileMode.Clamp);
            surface.Canvas.DrawPaint(ground);
        }
        Canvases.Draw(surface.Canvas);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        using var file = File.Create(output);
        data.SaveTo(file);
    }
}
