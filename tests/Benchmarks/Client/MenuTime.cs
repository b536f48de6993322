using System.Diagnostics;
using System.Globalization;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Benchmarks.Client;

/// <summary>Times the processor's work, without drawing, for opening each screen of the menu and for an idle frame.</summary>
internal static class MenuTime
{
    private const float FrameSeconds = 1 / 60f;
    private const string SchedulerFile = "/proc/thread-self/schedstat";

    private static readonly SKNoDrawCanvas Target = new(1920, 1080);

    public static int Run()
    {
        Log.MinimumLevel = LogLevel.Warning;
        var folder = Directory.CreateTempSubdirectory("thornmaw-menu-");
        Application.PersistentFolder = folder.FullName;
        Bodies.Prepare();
        Scenes.Load("Menu");
        while (BackendManager.Instance is not { PromiseLoginSuccess.IsPending: false } || Bodies.Prepared < 1)
            Rest();

        Console.WriteLine("Milliseconds (aims: opening under 100, a resting frame under 2)");
        Console.WriteLine($"  {"",-14} {"first",7} {"again",7} {"resting",8}");
        var signal = Bloomet.Instance.GetService<SetElementVisibleSignal>();
        var settings = Bloomet.Instance.GetService<SettingsScreenController>();
        Measure("Home", GoHome, () => signal.Dispatch(MenuElements.LobbyScreen, false));
        GoHome();
        Measure("Settings", settings.Show, () => settings.View.CloseButton.Click());
        foreach (var page in (string[])[MenuElements.Store, MenuElements.Loadout, MenuElements.Season, MenuElements.Friends, MenuElements.Missions])
            Measure(page, () => signal.Dispatch(page, true), GoHome);
        foreach (var screen in (string[])[MenuElements.Profile, MenuElements.UpgradeStats])
            Measure(screen, () => signal.Dispatch(screen, true), () => signal.Dispatch(screen, false));
        Application.Quit();
        folder.Delete(recursive: true);
        return 0;

        void GoHome() => signal.Dispatch(MenuElements.Home, true);
    }

    private static void Measure(string name, Action open, Action close)
    {
        var first = TimeOfFrame(open);
        Rest();
        close();
        Rest();
        var again = TimeOfFrame(open);
        Rest();
        double[] resting = [.. Enumerable.Range(0, 301).Select(static _ => TimeOfFrame()).Order()];
        close();
        Console.WriteLine($"  {name,-14} {first,7:0.0} {again,7:0.0} {resting[resting.Length / 2],8:0.00}");
    }

    /// <summary>A second of the game, in which the server has time to answer.</summary>
    private static void Rest()
    {
        for (var frame = 0; frame < 60; frame++)
        {
            TimeOfFrame();
            Thread.Sleep(4);
        }
    }

    private static double TimeOfFrame(Action? before = null)
    {
        var (waitedBefore, start) = (MillisecondsWaited(), Stopwatch.GetTimestamp());
        before?.Invoke();
        GameLoop.Step(FrameSeconds);
        Canvases.Draw(Target);
        return Math.Max(0, Stopwatch.GetElapsedTime(start).TotalMilliseconds - (MillisecondsWaited() - waitedBefore));
    }

    /// <summary>How long this thread has waited for a free core, which is no work of the game. Only Linux tells.</summary>
    private static double MillisecondsWaited() =>
        File.Exists(SchedulerFile) ? long.Parse(File.ReadAllText(SchedulerFile).Split(' ')[1], CultureInfo.InvariantCulture) / 1e6 : 0;
}
