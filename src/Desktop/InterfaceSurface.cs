using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Lets Skia draw over the frame that the world's renderer has drawn, on the same OpenGL context.</summary>
internal sealed class InterfaceSurface : IDisposable
{
    private const long UnusedMillisecondsBeforeUnload = 3000;

    // By default, Skia finds the functions of OpenGL on a few systems only. Those of EGL are withheld: Skia would call
    // them, and crash where the window doesn't use EGL.
    private readonly GRContext _context = GRContext.CreateGl(GRGlInterface.CreateOpenGl(static name =>
            name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL3.SDL_GL_GetProcAddress(name)))
        ?? throw new InvalidOperationException("The graphics driver offers no OpenGL that the interface can draw with.");
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;

    /// <summary>Lets the interface show what cameras have drawn, without copying it.</summary>
    public void Offer(IReadOnlyDictionary<RenderTexture, GpuPicture> pictures)
    {
        foreach (var (texture, picture) in pictures)
        {
            if (texture.Image is not null || texture.Format != RenderFormat.Color)
                continue;
            var onCard = new GRGlTextureInfo((uint)TextureTarget.Texture2D, picture.Texture, (uint)InternalFormat.Rgba8);
            texture.Image = SKImage.FromTexture(_context, new GRBackendTexture(texture.Width, texture.Height, false, onCard),
                GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888, SKAlphaType.Premul);
        }
    }

    /// <summary>Draws on top of the current frame.</summary>
    public void Draw(Action<SKCanvas> draw)
    {
        _context.ResetContext();
        var surface = Surface((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y);
        draw(surface.Canvas);
        surface.Flush();
        _context.Flush();
        // Otherwise, the pictures of screens that were closed long ago would stay until the cache is full.
        _context.PurgeUnusedResources(UnusedMillisecondsBeforeUnload);
        OpenGl.TakeBack();
    }

    public void Dispose()
    {
        _surface?.Dispose();
        _target?.Dispose();
        _context.Dispose();
    }

    private SKSurface Surface(int width, int height)
    {
        if (_surface is not null && _target!.Width == width && _target.Height == height)
            return _surface;
        _surface?.Dispose();
        _target?.Dispose();
        // With a sample count of 0, Skia anti-aliases by itself, which looks the same on every driver.
        _target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, (uint)InternalFormat.Rgba8));
        return _surface = SKSurface.Create(_context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException($"No surface of {width} x {height} for the interface.");
    }
}
