using System.Diagnostics;
using Thornmaw.Desktop;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Starts the game in a real window, several times over as on a new machine, and prints how fast it starts and runs.</summary>
internal static class SpeedCommand
{
    public const string Help = "start-up times, frame rates and memory of the real window; or one run: FOLDER [start|fight] [options of play]";

    public static int Run(string[] args)
    {
        if (args.FirstOrDefault()?.StartsWith('-') == true)
            throw new ArgumentException($"Usage: arena speed: {Help}");
        if (args.Length > 0)
            return RunOnce(args[0], args[1..]);
        var folder = Directory.CreateTempSubdirectory("thornmaw-speed-");
        try
        {
            return Start("The very first start (aim: a picture in 1.5 s)", folder, "start")
                && Start("A later start (aims: home in 3 s, 30 frames a second, 500 MB)", folder)
                && Start("With --quality low (aim: 40 frames a second in a match)", folder, "--quality", "low") ? 0 : 1;
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    private static bool Start(string title, DirectoryInfo folder, params string[] args)
    {
        Console.WriteLine(title);
        string[] command = [Environment.ProcessPath!, "speed", folder.FullName, .. args];
        if (OperatingSystem.IsLinux() && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")))
            command = ["xvfb-run", "-a", "-s", "-screen 0 1920x1080x24", .. command];
        // On a new machine, the graphics driver's shader cache is empty too.
        using var game = Process.Start(new ProcessStartInfo(command[0], command[1..]) { Environment = { ["MESA_SHADER_CACHE_DIR"] = folder.FullName } })!;
        game.WaitForExit();
        return game.ExitCode == 0;
    }

    private static int RunOnce(string folder, string[] args)
    {
        var last = args is ["start" or "fight", ..] ? args[0] : null;
        if (last is not null)
            args = args[1..];
        if (last == "fight")
            args = ["--scene", "Brawl", .. args];
        Log.MinimumLevel = LogLevel.Error;
        (Application.PersistentFolder, Content.CacheFolder) = (folder, Path.Combine(folder, "cache"));
        using var window = new GameWindow(Options.Parse(["--size", "1280x720", .. args])) { EvenStep = last == "fight" ? 1 / 60f : null };
        var run = new SpeedRun(window);
        using var steps = (last == "fight" ? run.Fight() : run.Steps(endsAtHome: last == "start")).GetEnumerator();
        window.Shown += () =>
        {
            if (!steps.MoveNext())
                Application.Quit();
        };
        window.Run();
        return 0;
    }
}
