using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Does with the window what the game and the player ask for.</summary>
internal sealed class WindowLink : IDisposable
{
    /// <summary>A wish for so many frames a second, or more, means: as many as the screen shows.</summary>
    private const int FullRate = 60;

    private readonly ScreenWake _screen = new();
    private readonly int[] _screenRates =
        [.. Enumerable.Range(0, Raylib.GetMonitorCount()).Select(Raylib.GetMonitorRefreshRate).Where(static rate => rate > 0).DefaultIfEmpty(FullRate)];
    private int? _wishedRate;

    /// <summary>False while the window is minimised; Windows then gives it no pixels.</summary>
    public static bool IsSeen => !Raylib.IsWindowMinimized() && Raylib.GetRenderWidth() > 0 && Raylib.GetRenderHeight() > 0;

    /// <summary>Frames a second that even the fastest machine may not exceed.</summary>
    public int RateLimit { get; private set; } = FullRate;

    /// <summary>Runs once a frame, before the game's own step.</summary>
    public void Exchange()
    {
        _screen.KeepOn(Application.KeepScreenOn);
        if (Devices.KeyDown(Key.F11))
        {
            Raylib.ToggleBorderlessWindowed();
            // Raylib has made it topmost, where it would hide whatever Alt-Tab chooses.
            Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
        }
        if (_wishedRate != Application.TargetFrameRate)
            Pace(Application.TargetFrameRate);
    }

    public void Dispose()
    {
        _screen.Dispose();
        // However the window was closed, the game stores what it must.
        Application.Quit();
    }

    // A timer beside vsync judders. So at the full rate it is set faster than any screen, for drivers that ignore vsync.
    private void Pace(int wishedRate)
    {
        _wishedRate = wishedRate;
        var followsScreen = wishedRate is <= 0 or >= FullRate;
        RateLimit = followsScreen ? _screenRates.Min() : wishedRate;
        Raylib.SetTargetFPS(followsScreen ? _screenRates.Max() * 5 / 4 : wishedRate);
    }
}
