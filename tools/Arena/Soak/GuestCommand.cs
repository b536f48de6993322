using System.Diagnostics;
using Thornmaw.Client;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>The whole game without a window, in real time: presses Battle, or takes up the match that it was killed in, and plays to the end.</summary>
internal static class GuestCommand
{
    public const string Help = "FOLDER [HOST:PORT FINGERPRINT]  plays one match as the account of that data folder, to try a server with several games";

    /// <summary>A longer frame counts as this long, as it does in the real window.</summary>
    private const float LongestFrameSeconds = 0.1f;
    private const int FrameMilliseconds = 33;
    private const double ReportWaitSeconds = 20;
    private const double LongestCutSeconds = 600;

    private static readonly Key[] Keys = [Key.W, Key.A, Key.S, Key.D, Key.Space];
    private static readonly Stopwatch Running = Stopwatch.StartNew();
    private static double _lastFrameSeconds;
    private static double _longestFrameSeconds;

    /// <summary>Whether the player sees that the connection is lost.</summary>
    private static bool IsCutOff =>
        MatchServices.Relay is not { InRoom: true } || Objects.Find<BrakkaUIView>() is { ConnectionFailedCanvas.SceneObject.ActiveSelf: true };

    public static int Run(string[] args)
    {
        if (args.Length is not (1 or 3))
            throw new ArgumentException($"Usage: arena guest {Help}");
        var errors = 0;
        Log.MinimumLevel = LogLevel.Warning;
        Log.Written += (level, _, _) => errors += level >= LogLevel.Error ? 1 : 0;
        Application.PersistentFolder = args[0];
        ServerChoice.Choose(args.ElementAtOrDefault(1), args.ElementAtOrDefault(2));
        Bodies.Prepare();
        Scenes.Load("Menu");

        EnterMatch();
        PlayToTheEnd();
        Application.Quit();
        return errors == 0 ? 0 : 1;
    }

    private static void EnterMatch()
    {
        WaitFor("the sign-in", static () => BackendManager.Instance is { PromiseLoginSuccess.IsPending: false });
        WaitFor("the bodies", static () => Bodies.Prepared >= 1);
        Wait(seconds: 1);
        var pressedAt = Running.Elapsed;
        // The promotion that an account sees after three matches would stay open, and keep the keys from the hero.
        MessageManager.Instance?.CloseMessage(DrivenGame.Popup?.SceneObject);
        WaitFor("a way into a match", static () =>
            Press(Objects.Find<RejoinScreenView>()?.RejoinConfirmButton) || Press(Objects.Find<MainLobbyView>()?.BattlePromoButton));
        Console.WriteLine("On the way into a match");
        var cover = Objects.Find<LoadingUIScreen>()!.Content!;
        WaitFor("the room", () =>
        {
            Press(Objects.Find<PlayerMatchupStateView>()?.ReadyButton);
            Wait(seconds: 0.25);
            return cover.ActiveSelf;
        });
        var coveredAt = Running.Elapsed;
        _longestFrameSeconds = 0;
        WaitFor("the loading", () => LockstepGame.Running || !cover.ActiveSelf);
        var (loadedAt, workedUntilLoaded) = (Running.Elapsed, Environment.CpuUsage.TotalTime);
        // A session that has lost its room never catches up.
        WaitFor("the catching up", () =>
            !cover.ActiveSelf && (LockstepRunner.Current is not { Session.IsBehind: true } || MatchServices.Relay is not { InRoom: true }));
        var config = LockstepGame.RuntimeConfig ?? throw new IOException("The match could not be loaded.");
        Console.WriteLine(
            $"In the match at tick {LockstepGame.Frame!.Number}, {(Running.Elapsed - pressedAt).TotalSeconds:F1} s after the press; "
            + $"loading took {(loadedAt - coveredAt).TotalSeconds:F1} s, the longest frame {_longestFrameSeconds:F2} s");
        Console.WriteLine(
            $"In control {(Running.Elapsed - loadedAt).TotalSeconds:F1} s after loading (aim: under 5 s), "
            + $"for {(Environment.CpuUsage.TotalTime - workedUntilLoaded).TotalSeconds:F1} s of processor time");
        Console.WriteLine(string.Join(", ", config.aiPlayers!.OfType<RuntimePlayer>().Select(Describe)));

        static string Describe(RuntimePlayer seat) => $"{seat.Team} {(seat.actorID > 0 ? seat.Username : "bot")}";
    }

    private static void PlayToTheEnd()
    {
        var hasEnded = false;
        EventOnGameEnded.OnRaised += ended =>
        {
            Console.WriteLine($"{ended.WinningTeam} won at tick {LockstepGame.Frame!.Number}, checksum {LockstepGame.Frame.CalculateChecksum():x16}");
            hasEnded = true;
        };
        while (!hasEnded)
        {
            if (IsCutOff)
                WaitUntilBack();
            var key = Keys[Random.Shared.Next(Keys.Length)];
            Devices.PressKey(key);
            Wait(seconds: 1);
            Devices.ReleaseKey(key);
        }
        // When this button appears, the game has asked the server for its rewards.
        Until(static () => Objects.Find<BrakkaUIView>()!.EndGameButton.SceneObject.ActiveInHierarchy);
    }

    private static void WaitUntilBack()
    {
        var lostAt = Running.Elapsed.TotalSeconds;
        Console.WriteLine($"Connection lost at tick {LockstepGame.FrameVerified?.Number}");
        Until(() => !IsCutOff || Running.Elapsed.TotalSeconds - lostAt > LongestCutSeconds);
        if (IsCutOff)
            throw new IOException("The connection to the match did not come back.");
        Console.WriteLine($"Back in the match after {Running.Elapsed.TotalSeconds - lostAt:F1} s");
        Wait(seconds: 2);
        Console.WriteLine($"Two seconds later at tick {LockstepGame.FrameVerified?.Number}");
    }

    private static bool Press(Engine.Button? button)
    {
        if (button is not { IsActiveAndEnabled: true, IsInteractable: true })
            return false;
        button.Click();
        return true;
    }

    private static void Wait(double seconds)
    {
        var end = Running.Elapsed.TotalSeconds + seconds;
        Until(() => Running.Elapsed.TotalSeconds >= end);
    }

    /// <summary>Names a step that takes long, so that a game that is stuck tells where.</summary>
    private static void WaitFor(string step, Func<bool> condition)
    {
        var reportAt = Running.Elapsed.TotalSeconds + ReportWaitSeconds;
        Until(() =>
        {
            if (Running.Elapsed.TotalSeconds >= reportAt)
            {
                Console.WriteLine($"Still waiting for {step}");
                reportAt += ReportWaitSeconds;
            }
            return condition();
        });
    }

    private static void Until(Func<bool> condition)
    {
        while (!condition())
        {
            var now = Running.Elapsed.TotalSeconds;
            GameLoop.Step(MathF.Min((float)(now - _lastFrameSeconds), LongestFrameSeconds));
            var spent = Running.Elapsed.TotalSeconds - now;
            (_lastFrameSeconds, _longestFrameSeconds) = (now, Math.Max(_longestFrameSeconds, spent));
            Thread.Sleep(Math.Max(FrameMilliseconds - (int)(spent * 1000), 0));
        }
    }
}
