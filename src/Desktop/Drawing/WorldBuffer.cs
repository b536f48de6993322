using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>
/// Where the world is drawn on its way into the window: with multisampling, or smaller than the window, as the quality
/// says from frame to frame. With neither, it is the window itself.
/// </summary>
internal sealed unsafe class WorldBuffer : IDisposable
{
    private const int SmoothingSamples = 4;

    private Vector2 _windowSize;
    private (int Width, int Height, int Samples) _shape;
    private Buffer _drawn;

    // Samples can only be resolved into a buffer of the same format, which the window's need not be.
    private Buffer _resolved;

    /// <summary>Makes it the render target.</summary>
    public void Begin(Vector2 windowSize)
    {
        var size = Vector2.Round(windowSize * Quality.WorldScale);
        var shape = ((int)size.X, (int)size.Y, Quality.SmoothsEdges ? SmoothingSamples : 0);
        if (shape != _shape || windowSize != _windowSize)
        {
            Dispose();
            (_shape, _windowSize) = (shape, windowSize);
            _drawn = _shape.Samples > 0 || size != windowSize ? Create(_shape.Samples, hasDepth: true) : default;
            _resolved = _shape.Samples > 0 ? Create(samples: 0, hasDepth: false) : default;
        }
        Rlgl.EnableFramebuffer(_drawn.Framebuffer);
        Rlgl.Viewport(0, 0, _shape.Width, _shape.Height);
    }

    /// <summary>Puts what was drawn into the window.</summary>
    public void Show()
    {
        if (_drawn.Framebuffer == 0)
            return;
        if (_resolved.Framebuffer != 0)
            Blit(_drawn.Framebuffer, _resolved.Framebuffer, _shape.Width, _shape.Height);
        Blit(_resolved.Framebuffer != 0 ? _resolved.Framebuffer : _drawn.Framebuffer, 0, (int)_windowSize.X, (int)_windowSize.Y);
        Rlgl.DisableFramebuffer();
    }

    public void Dispose()
    {
        Unload(_drawn);
        Unload(_resolved);
    }

    private void Blit(uint from, uint to, int width, int height)
    {
        Rlgl.BindFramebuffer(Gl.ReadFramebuffer, from);
        Rlgl.BindFramebuffer(Gl.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, _shape.Width, _shape.Height, 0, 0, width, height, Gl.ColorBufferBit, width == _shape.Width ? Gl.Nearest : Gl.Linear);
    }

    private Buffer Create(int samples, bool hasDepth)
    {
        var framebuffer = Rlgl.LoadFramebuffer();
        var color = Attach(Gl.Rgba8, FramebufferAttachType.ColorChannel0);
        if (hasDepth)
            Attach(Gl.Depth24, FramebufferAttachType.Depth);
        if (!Rlgl.FramebufferComplete(framebuffer))
            Log.Error($"The graphics card cannot draw the world at {_shape.Width} x {_shape.Height} with {samples} samples.");
        return new(framebuffer, color);

        uint Attach(uint format, FramebufferAttachType place)
        {
            uint id;
            Gl.GenRenderbuffers(1, &id);
            Gl.BindRenderbuffer(Gl.Renderbuffer, id);
            Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, samples, format, _shape.Width, _shape.Height);
            Rlgl.FramebufferAttach(framebuffer, id, place, FramebufferAttachTextureType.Renderbuffer, 0);
            return id;
        }
    }

    // Raylib deletes the depth buffer along with the framebuffer.
    private static void Unload(Buffer buffer)
    {
        var (framebuffer, color) = buffer;
        if (framebuffer == 0)
            return;
        Rlgl.UnloadFramebuffer(framebuffer);
        Gl.DeleteRenderbuffers(1, &color);
    }

    private readonly record struct Buffer(uint Framebuffer, uint Color);
}
