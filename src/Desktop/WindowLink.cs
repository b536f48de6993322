using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Tells the game about its window, and does with the window what the game asks for.</summary>
internal sealed class WindowLink : IDisposable
{
    private readonly ScreenWake _screen = new();
    private int _frameRate;

    /// <summary>Runs once a frame, before the game's own step.</summary>
    public void Exchange()
    {
        Application.SetFocus(Raylib.IsWindowFocused());
        _screen.KeepOn(Application.KeepScreenOn);
        if (_frameRate == Application.TargetFrameRate)
            return;
        _frameRate = Application.TargetFrameRate;
        Raylib.SetTargetFPS(_frameRate);
    }

    public void Dispose()
    {
        _screen.Dispose();
        // However the window was closed, the game stores what it must.
        Application.Quit();
    }
}
