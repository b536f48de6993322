using SkiaSharp;
using Thornmaw.Desktop;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Takes pictures of what the engine's cameras see, with a window that nobody sees.</summary>
internal sealed class Studio : IDisposable
{
    private readonly NativeWindow _window;
    private readonly WorldRenderer _renderer;

    public Studio(int width, int height)
    {
        _window = new(width, height);
        _renderer = new();
        Devices.ScreenSize = new(width, height);
    }

    public SKBitmap Shoot()
    {
        _renderer.Draw();
        return _window.TakePicture();
    }

    public void Dispose()
    {
        _renderer.Dispose();
        _window.Dispose();
    }
}
