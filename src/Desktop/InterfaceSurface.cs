using Raylib_cs;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Lets Skia draw over the frame that raylib has drawn, on the same OpenGL context.</summary>
internal sealed unsafe class InterfaceSurface : IDisposable
{
    private const uint Texture2D = 0x0DE1;
    private const uint TextureSlots = 8;
    private const long UnusedMillisecondsBeforeUnload = 3000;

    private readonly GRContext _context = GRContext.CreateGl(GRGlInterface.Create())
        ?? throw new InvalidOperationException("The graphics driver offers no OpenGL that the interface can draw with.");
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;

    /// <summary>Lets the interface show what cameras have drawn, without copying it.</summary>
    public void Offer(Dictionary<RenderTexture, GpuTextures.Target> pictures)
    {
        foreach (var (texture, target) in pictures)
        {
            if (texture.Image is not null || texture.Format != RenderFormat.Color)
                continue;
            var picture = new GRBackendTexture(texture.Width, texture.Height, false, new GRGlTextureInfo(Texture2D, target.Texture, Gl.Rgba8));
            texture.Image = SKImage.FromTexture(_context, picture, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888, SKAlphaType.Premul);
        }
    }

    /// <summary>Draws on top of the current frame.</summary>
    public void Draw(Action<SKCanvas> draw)
    {
        Rlgl.DrawRenderBatchActive();
        _context.ResetContext();
        var surface = Surface(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        draw(surface.Canvas);
        surface.Flush();
        _context.Flush();
        // Or the pictures of screens that were closed long ago would stay until the cache is full.
        _context.PurgeUnusedResources(UnusedMillisecondsBeforeUnload);
        RestoreRaylib();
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
        _target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, Gl.Rgba8));
        return _surface = SKSurface.Create(_context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException($"No surface of {width} x {height} for the interface.");
    }

    // Skia leaves culling off and blending changed. Raylib only sends a blend mode that differs from its last one.
    private static void RestoreRaylib()
    {
        // Skia's sampler objects would overrule how the world's textures are read: one that expects mipmaps makes a texture without them black.
        for (uint slot = 0; slot < TextureSlots; slot++)
            Gl.BindSampler(slot, 0);
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthTest();
        Rlgl.DisableDepthTest();
        Raylib.BeginBlendMode(BlendMode.Additive);
        Raylib.EndBlendMode();
    }
}
