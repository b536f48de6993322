using System.Runtime.CompilerServices;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using SkiaSharp;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests;

/// <summary>The real game on a fresh server of its own, at 60 frames a second of a clock that only frames move.</summary>
[Collection(nameof(EngineTests))]
public abstract class OnlineGame : EngineTest
{
    private const float FrameSeconds = 1 / 60f;

    protected OnlineGame()
    {
        Server = GameFolders.Use(Folder);
        Clock.Real = Server.Clock;
    }

    protected static PlayerAccountData Account => Get<PlayerAccountData>();

    protected static WindowManager Windows => Get<WindowManager>();

    /// <summary>The popup on top; null when none is open.</summary>
    protected static MessagePrefab? Popup => Objects.FindAll<MessagePrefab>().MaxBy(static popup => popup.Transform.SiblingIndex);

    protected string Folder { get; } = Path.Combine(Path.GetTempPath(), $"thornmaw-{Guid.NewGuid():N}");

    protected TestServer Server { get; }

    public override void Dispose()
    {
        LockstepRunner.Current.OrNothing()?.Shutdown();
        try
        {
            base.Dispose();
        }
        finally
        {
            GameFolders.Remove(Folder, Server);
        }
        GC.SuppressFinalize(this);
    }

    /// <summary>A service of the main context.</summary>
    protected static T Get<T>() => Bloomet.Instance.GetService<T>();

    /// <summary>Opens the menu, which begins to sign in.</summary>
    protected static void Boot()
    {
        Scenes.Load("Menu");
        Until(static () => BackendManager.Instance is not null);
        Frames(1);
    }

    /// <summary>Boots, and waits until the player is signed in and the first screen has come to rest.</summary>
    protected static void SignIn()
    {
        Boot();
        Await(BackendManager.Instance!.PromiseLoginSuccess);
        Seconds(0.5f);
    }

    protected static void Frames(int count) => Step(count, FrameSeconds);

    protected static void Seconds(float seconds) => Frames((int)MathF.Round(seconds / FrameSeconds));

    /// <summary>Plays until the condition holds; fails after so many seconds of the game's time.</summary>
    protected static void Until(Func<bool> condition, float seconds = 20, [CallerArgumentExpression(nameof(condition))] string text = "")
    {
        for (var frame = 0; !condition(); frame++)
        {
            if (frame * FrameSeconds > seconds)
                Assert.Fail($"Not within {seconds} s: {text}{(Popup is { } popup ? $"\nA popup says: {popup.MessageBody?.Value}" : "")}");
            Frames(1);
        }
    }

    /// <summary>Plays until the promise has resolved; throws what it is rejected with.</summary>
    protected static void Await(Promise promise)
    {
        Until(() => !promise.IsPending);
        if (promise.Error is { } failure)
            throw failure;
    }

    /// <inheritdoc cref="Await(Promise)"/>
    protected static T Await<T>(Promise<T> promise)
    {
        Await(promise.Demphen());
        return promise.Value;
    }

    /// <summary>The first active object of that name; "Store/Buy" is a "Buy" anywhere below a "Store". Null when there is none.</summary>
    protected static RectTransform? Find(string path)
    {
        var names = path.Split('/');
        return Objects.FindAll<RectTransform>().Find(place =>
        {
            if (place.Name != names[^1])
                return false;
            var next = names.Length - 2;
            for (var parent = place.Parent; parent is not null && next >= 0; parent = parent.Parent)
                next -= parent.Name == names[next] ? 1 : 0;
            return next < 0;
        });
    }

    /// <summary>Whether an active text contains these words.</summary>
    protected static bool Shows(string words) =>
        Objects.FindAll<Text>().Exists(text => text.Enabled && text.Value.Contains(words, StringComparison.OrdinalIgnoreCase));

    /// <summary>Waits for the object and clicks it with the mouse.</summary>
    protected static void Click(string path)
    {
        Until(() => Find(path) is not null, 5, $"'{path}' is on the screen");
        Click(Find(path)!);
    }

    /// <summary>Clicks with the mouse as soon as nothing covers the object; fails when something stays over it.</summary>
    protected static void Click(Component target)
    {
        var place = (RectTransform)target.Transform;
        var hits = new List<RaycastResult>();
        for (var frame = 0; !IsOnTop(); frame++)
        {
            if (frame * FrameSeconds > 5)
                Assert.Fail($"'{target.Name}' cannot be clicked: the pointer meets {(hits.Count > 0 ? $"'{hits[0].SceneObject?.Name}'" : "nothing")} there.");
            Frames(1);
        }
        Devices.MoveMouse(place.ScreenRect.Center);
        Frames(2);
        Devices.PressMouse();
        Frames(2);
        Devices.ReleaseMouse();
        Frames(2);

        bool IsOnTop()
        {
            hits.Clear();
            EventSystem.Current?.RaycastAll(place.ScreenRect.Center, hits);
            return hits.Count > 0 && hits[0].SceneObject is { } top && (top.Transform.IsBelow(place) || top.GetComponentInParent<Selectable>() is { } control
                && place.IsBelow(control.Transform));
        }
    }

    protected static void Tap(Key key)
    {
        Devices.PressKey(key);
        Frames(2);
        Devices.ReleaseKey(key);
        Frames(2);
    }

    protected static void Tap(GamepadButton button)
    {
        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        gamepad.Press(button);
        Frames(2);
        gamepad.Release(button);
        Frames(2);
    }

    /// <summary>Saves the interface as a PNG of <see cref="Devices.ScreenSize"/>. What cameras show needs a window, and is missing.</summary>
    protected static void SavePicture(string path)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y));
        surface.Canvas.Clear(new SKColor(0x2C, 0x6E, 0x7C));
        Canvases.Draw(surface.Canvas);
        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, png.ToArray());
    }

    /// <summary>Ends the game as a player would. The server and the data folder stay; <see cref="SignIn"/> starts the game again.</summary>
    /// <param name="player">Names another data folder, for a second player on the same server.</param>
    protected void Quit(string player = GameFolders.FirstPlayer)
    {
        var screen = Devices.ScreenSize;
        Application.Quit();
        LockstepRunner.Current.OrNothing()?.Shutdown();
        GameLoop.Reset();
        (Application.PersistentFolder, ServerChoice.Override) = (Path.Combine(Folder, player), Server);
        (Clock.Real, Devices.ScreenSize) = (Server.Clock, screen);
    }

    /// <summary>Quits, starts again and signs in.</summary>
    protected void Restart(string player = GameFolders.FirstPlayer)
    {
        Quit(player);
        SignIn();
    }
}

/// <summary>The engine exists once in a process, so nothing else runs beside these tests.</summary>
[CollectionDefinition(nameof(EngineTests), DisableParallelization = true)]
public sealed class EngineTests;
