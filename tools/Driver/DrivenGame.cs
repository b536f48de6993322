using System.Runtime.CompilerServices;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Driver;

/// <summary>The real game on a fresh server of its own, at 60 frames a second of a clock that only frames move.</summary>
public abstract partial class DrivenGame : IDisposable
{
    /// <summary>The longest frame that the window lets the game have.</summary>
    private const float LongFrameSeconds = 0.1f;

    private const string FirstPlayer = "player";

    protected DrivenGame()
    {
        Server = new(Path.Combine(Folder, "server"));
        (IsGuided, SecondsPerFrame) = (false, 1 / 60f);
        StartEngine(FirstPlayer);
        Log.Written += Collect;
    }

    /// <summary>Set before signing in to see the overlays that guide a new account. Otherwise they stay hidden.</summary>
    public static bool IsGuided { get; set; }

    /// <summary>Set it to play on a slower machine.</summary>
    public static float SecondsPerFrame { get; set; }

    public static PlayerAccountData Account => Get<PlayerAccountData>();

    public static WindowManager Windows => Get<WindowManager>();

    /// <summary>The errors and exceptions that the game has logged.</summary>
    protected List<string> Errors { get; } = [];

    protected string Folder { get; } = Path.Combine(Path.GetTempPath(), $"thornmaw-{Guid.NewGuid():N}");

    protected TestServer Server { get; }

    public virtual void Dispose()
    {
        LockstepRunner.Current.OrNothing()?.Shutdown();
        GameLoop.Reset();
        Log.Written -= Collect;
        Server.Stop();
        if (Directory.Exists(Folder))
            Directory.Delete(Folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>A service of the main context.</summary>
    public static T Get<T>() => Bloomet.Instance.GetService<T>();

    /// <summary>Opens the menu, which begins to sign in.</summary>
    public static void Boot()
    {
        Scenes.Load("Menu");
        Until(static () => BackendManager.Instance is not null);
        Frames(1);
    }

    /// <summary>Boots, and waits until the player is signed in and the first screen has come to rest.</summary>
    public static void SignIn()
    {
        Boot();
        Await(BackendManager.Instance!.PromiseLoginSuccess);
        Seconds(0.5f);
    }

    public static void Step(int frames = 1, float seconds = LongFrameSeconds)
    {
        for (var i = 0; i < frames; i++)
        {
            if (Clock.Real is DrivenClock driven)
                driven.Advance(TimeSpan.FromSeconds(seconds));
            else if (Clock.Real == TimeProvider.System)
                Thread.Sleep(TimeSpan.FromSeconds(seconds));
            GameLoop.Step(seconds);
        }
    }

    public static void Frames(int count) => Step(count, SecondsPerFrame);

    public static void Seconds(float seconds) => Frames((int)MathF.Round(seconds / SecondsPerFrame));

    /// <summary>Plays until the condition holds.</summary>
    /// <exception cref="TimeoutException">The condition still doesn't hold after so many seconds of the game's time.</exception>
    public static void Until(Func<bool> condition, float seconds = 20, [CallerArgumentExpression(nameof(condition))] string text = "") =>
        Play(condition, seconds, SecondsPerFrame, text);

    /// <summary>As <see cref="Until"/> in long frames, for waits in which little happens on the screen.</summary>
    public static void WaitFor(Func<bool> condition, float seconds = 45, [CallerArgumentExpression(nameof(condition))] string text = "") =>
        Play(condition, seconds, LongFrameSeconds, text);

    /// <summary>Plays until the promise has resolved; throws what it is rejected with.</summary>
    public static void Await(Promise promise)
    {
        Until(() => !promise.IsPending);
        if (promise.Error is { } failure)
            throw failure;
    }

    /// <inheritdoc cref="Await(Promise)"/>
    public static T Await<T>(Promise<T> promise)
    {
        Await(promise.Demphen());
        return promise.Value;
    }

    /// <summary>Ends the game as a player would. The server and the data folder stay; <see cref="SignIn"/> starts the game again.</summary>
    /// <param name="player">Names another data folder, for a second player on the same server.</param>
    protected void Quit(string player = FirstPlayer)
    {
        var screen = Devices.ScreenSize;
        Application.Quit();
        LockstepRunner.Current.OrNothing()?.Shutdown();
        StartEngine(player);
        Devices.ScreenSize = screen;
    }

    /// <summary>Quits, starts again and signs in.</summary>
    protected void Restart(string player = FirstPlayer)
    {
        Quit(player);
        SignIn();
    }

    /// <summary>Quits, and boots on a server that doesn't use the driven clock: from here on, frames take real time.</summary>
    /// <param name="address">As after --server; null keeps the one that this player chose last.</param>
    protected void BootOn(string? address, string? fingerprint, string player = FirstPlayer)
    {
        Quit(player);
        (ServerChoice.Override, Clock.Real) = (null, TimeProvider.System);
        ServerChoice.Choose(address, fingerprint);
        Boot();
    }

    private static void Play(Func<bool> condition, float seconds, float frameSeconds, string text)
    {
        for (var frame = 0; !condition(); frame++)
        {
            if (frame * frameSeconds > seconds)
                throw new TimeoutException($"Not within {seconds} s: {text}{(Popup is { } popup ? $"\nA popup says: {popup.MessageBody?.Value}" : "")}");
            Step(1, frameSeconds);
        }
    }

    private void StartEngine(string player)
    {
        GameLoop.Reset();
        (Application.PersistentFolder, ServerChoice.Override, Clock.Real) = (Path.Combine(Folder, player), Server, Server.Clock);
        Scenes.Loaded += static (_, _) => Find("Screen/Overlays")?.SceneObject.SetActive(IsGuided);
    }

    private void Collect(LogLevel level, string text, object? context)
    {
        if (level >= LogLevel.Error)
            Errors.Add(text);
    }
}
