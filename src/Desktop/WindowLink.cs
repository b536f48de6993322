using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>Does with the window what the game and the player ask for.</summary>
internal sealed unsafe class WindowLink(NativeWindow window) : IDisposable
{
    /// <summary>A target of this many frames a second, or more, means as many as the screen shows.</summary>
    private const int FullRate = 60;

    /// <summary>In seconds. Systems take no notice of gamepads, so the game itself keeps the screen on for this long after one was used.</summary>
    private const double LitByGamepad = 300;

    private ulong _nextFrameNs;
    private double _litUntil;

    /// <summary>Frames a second that even the fastest machine may not exceed.</summary>
    public float RateLimit => FollowsScreen ? ScreenRate : Application.TargetFrameRate;

    private static bool FollowsScreen => Application.TargetFrameRate is <= 0 or >= FullRate;

    private float ScreenRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window.Handle));
            return mode is null || mode->refresh_rate <= 0 ? FullRate : mode->refresh_rate;
        }
    }

    /// <summary>Runs once a frame, before the game's own step.</summary>
    public void Exchange()
    {
        if (Devices.PressedControl is { IsOnGamepad: true })
            _litUntil = Clock.UnscaledNow + LitByGamepad;
        if (window.IsSeen && (Application.KeepScreenOn || Clock.UnscaledNow < _litUntil))
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
        // Text input is off while nobody types, or an input method would take a match's keys for the start of a Chinese word.
        if (Devices.TakesText != SDL_TextInputActive(window.Handle))
            _ = Devices.TakesText ? SDL_StartTextInput(window.Handle) : SDL_StopTextInput(window.Handle);
        if (Devices.CursorLocked != SDL_GetWindowRelativeMouseMode(window.Handle))
            SDL_SetWindowRelativeMouseMode(window.Handle, Devices.CursorLocked);
        if (Devices.KeyDown(Key.F11))
            window.ToggleFullScreen();
    }

    /// <summary>Holds the next frame back until its time has come.</summary>
    public void AwaitFrame()
    {
        // A timer as fast as vsync would judder. So at the full rate it is set faster, for drivers that ignore vsync.
        var rate = FollowsScreen ? ScreenRate * 5 / 4 : Application.TargetFrameRate;
        var now = SDL_GetTicksNS();
        if (now < _nextFrameNs)
            SDL_DelayPrecise(_nextFrameNs - now);
        _nextFrameNs = Math.Max(now, _nextFrameNs) + (ulong)(1e9 / rate);
    }

    public void Dispose()
    {
        // Lets the game store what it has to, however the window was closed.
        Application.Quit();
    }
}
