using System.Diagnostics;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Client;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Takes a window from its first picture through the menu into a match, a step for each frame, and prints what it measures.</summary>
internal sealed class SpeedRun(GameWindow window)
{
    private const double LongestWaitSeconds = 180;

    private readonly DateTime _processStart = Process.GetCurrentProcess().StartTime.ToUniversalTime();

    public IEnumerable<bool> Steps(bool endsAtHome)
    {
        var start = PrintTime("first picture").Append(true)
            .Concat(Until(static () => Bodies.Prepared >= 1)).Concat(PrintTime("bodies ready"))
            .Concat(Until(static () => Objects.Find<MainLobbyView>() is { BattlePromoButton.IsActiveAndEnabled: true })).Concat(PrintTime("home screen"));
        return endsAtHome ? start : start
            .Concat(Measure("home", restSeconds: 2))
            .Concat(Do(static () => Show(MenuElements.Loadout))).Concat(Measure("loadout", restSeconds: 2))
            .Concat(Do(static () => Show(MenuElements.Home))).Concat(Rest(1))
            .Concat(Do(static () => Objects.Find<MainLobbyView>()!.BattlePromoButton.Click()))
            .Concat(UntilRunning())
            .Concat(Measure("match", restSeconds: 5));
    }

    /// <summary>Measures the scene "Brawl", in which six heroes fight without end.</summary>
    public IEnumerable<bool> Fight() => UntilRunning().Concat(Measure("fight", restSeconds: 8, seconds: 10));

    private static IEnumerable<bool> UntilRunning() =>
        Until(static () => LockstepGame.Frame is not null && CharacterView.GetLockstepGameState() == GameState.Running);

    private static void Show(string page) => Bloomet.Instance.GetService<SetElementVisibleSignal>().Dispatch(page, true);

    private static IEnumerable<bool> Do(Action action)
    {
        action();
        yield break;
    }

    private static IEnumerable<bool> Until(Func<bool> isDone)
    {
        var watch = Stopwatch.StartNew();
        while (!isDone())
            yield return watch.Elapsed.TotalSeconds < LongestWaitSeconds ? true : throw new TimeoutException("The game does not get on.");
    }

    private static IEnumerable<bool> Rest(double seconds)
    {
        var end = Clock.UnscaledNow + seconds;
        while (Clock.UnscaledNow < end)
            yield return true;
    }

    private IEnumerable<bool> PrintTime(string name) => Do(() => Console.WriteLine($"  {name,-14} {(DateTime.UtcNow - _processStart).TotalSeconds,5:0.0} s"));

    private IEnumerable<bool> Measure(string name, double restSeconds, double seconds = 4)
    {
        foreach (var frame in Rest(restSeconds))
            yield return frame;
        var (processorTime, frames, last) = (Environment.CpuUsage.TotalTime, new List<double>(), Stopwatch.GetTimestamp());
        foreach (var frame in Rest(seconds))
        {
            yield return frame;
            frames.Add(Stopwatch.GetElapsedTime(last).TotalMilliseconds);
            last = Stopwatch.GetTimestamp();
        }
        var (rate, processorMs) = (frames.Count * 1000 / frames.Sum(), (Environment.CpuUsage.TotalTime - processorTime).TotalMilliseconds / frames.Count);
        frames.Sort();
        Console.WriteLine($"  {name,-14} {rate,5:0} frames a second, of {frames[frames.Count / 2]:0} ms, one in a hundred {frames[frames.Count * 99 / 100]:0}, "
            + $"the longest {frames[^1]:0}");
        Console.WriteLine($"  {"",-14} {processorMs,5:0} ms of all processors and {window.Triangles} triangles a frame; "
            + $"{Quality.Names[Quality.Level]}, world at {Quality.WorldScale * 100:0} %; {Environment.WorkingSet >> 20} MB");
    }
}
