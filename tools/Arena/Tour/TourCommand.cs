using System.Diagnostics;
using Thornmaw.Desktop;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Walks through the whole game in a real window and saves a picture of every screen.</summary>
internal static class TourCommand
{
    public const string Help = "FOLDER [--size WxH] [--only WORD]  a picture of every screen; fails on an error, or on text that is cut off";

    public static int Run(string[] args)
    {
        if (args.Length % 2 == 0 || args[0].StartsWith('-'))
            throw new ArgumentException($"Usage: arena tour {Help}");
        var (size, only) = ("1920x1080", "");
        foreach (var option in args[1..].Chunk(2))
        {
            (size, only) = option switch
            {
                ["--size", var value] => (value, only),
                ["--only", var value] => (size, value),
                _ => throw new ArgumentException($"Not understood: {string.Join(' ', option)}\nUsage: arena tour {Help}"),
            };
        }
        var options = Options.Parse(["--size", size, "--quality", "high"]);
        if (OperatingSystem.IsLinux() && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")))
            return RunOnVirtualScreen(args, size);

        Log.MinimumLevel = LogLevel.Error;
        var album = new Album(args[0], only);
        using var tour = new Tour(album, options);
        tour.Walk();
        return album.Close() ? 0 : 1;
    }

    private static int RunOnVirtualScreen(string[] args, string size)
    {
        using var tour = Process.Start("xvfb-run", ["-a", "-s", $"-screen 0 {size}x24", Environment.ProcessPath!, "tour", .. args]);
        tour.WaitForExit();
        return tour.ExitCode;
    }
}
