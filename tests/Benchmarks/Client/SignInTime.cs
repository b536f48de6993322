using System.Diagnostics;
using Thornmaw.Client;
using Thornmaw.Desktop;
using Thornmaw.Engine;

namespace Thornmaw.Benchmarks.Client;

/// <summary>Starts the game on its built-in server at 60 frames a second, and times the sign-in from its request to a loaded account.</summary>
internal static class SignInTime
{
    private static readonly TimeSpan FrameLength = TimeSpan.FromSeconds(1 / 60.0);

    public static int Run()
    {
        Log.MinimumLevel = LogLevel.Warning;
        var folder = Directory.CreateTempSubdirectory("thornmaw-sign-in-");
        Application.PersistentFolder = folder.FullName;
        // In the window, this happens while the splash screen is shown for a second.
        Task.WaitAll(WarmUp.Begin(), Bodies.Prepare(), Task.Delay(TimeSpan.FromSeconds(1)));
        Scenes.Load("Menu");
        Play(static () => BackendManager.Instance is not null);
        Console.WriteLine("Sign-in on the built-in server (aim: under 300 ms)");
        Console.WriteLine($"  new account, with compiling and the first reading of the catalogues: {TimeOfLogin():0} ms");
        double[] later = [.. Enumerable.Range(0, 9).Select(static _ => TimeOfLogin()).Order()];
        Console.WriteLine($"  known account: median {later[later.Length / 2]:0} ms, slowest {later[^1]:0} ms");
        Application.Quit();
        folder.Delete(recursive: true);
        return 0;
    }

    private static double TimeOfLogin()
    {
        var watch = Stopwatch.StartNew();
        // The first time this is the login that the menu has just begun.
        var login = BackendManager.Instance!.Login(null);
        Play(() => !login.IsPending);
        return login.Error is { } failure ? throw failure : watch.Elapsed.TotalMilliseconds;
    }

    /// <summary>Runs frames at the pace of a screen.</summary>
    internal static void Play(Func<bool> isDone)
    {
        while (true)
        {
            var start = Stopwatch.GetTimestamp();
            GameLoop.Step((float)FrameLength.TotalSeconds);
            if (isDone())
                return;
            if (FrameLength - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } rest)
                Thread.Sleep(rest);
        }
    }
}
