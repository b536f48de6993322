using Thornmaw.Desktop;

namespace Thornmaw.Arena;

/// <summary>Saves what the window shows.</summary>
internal static class PictureCommand
{
    public const string Help = "OUT.png [--after SECONDS] [--size 1920x1080]: what the window shows, as a picture\n            " + BodyPicture.Help
        + "\n            " + ScreenPicture.Help;

    public static int Run(string[] args)
    {
        if (args.Length > 0 && args[0].EndsWith(".body", StringComparison.Ordinal))
            return BodyPicture.Run(args);
        if (args.Length > 0 && args[0].EndsWith(".xml", StringComparison.Ordinal))
            return ScreenPicture.Run(args);
        if (args.Length == 0)
            throw new ArgumentException($"arena picture {Help}");
        using var window = new GameWindow(Options.Parse(["--picture", .. args]));
        window.Run();
        Console.WriteLine($"Saved {Path.GetFullPath(args[0])}");
        return 0;
    }
}
