using System.Numerics;
using Silk.NET.OpenGL;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// Where the world is drawn on its way into the window: with multisampling, or smaller than the window, as the quality
/// says from frame to frame. With neither, it is the window itself.
/// </summary>
internal sealed class WorldBuffer : IDisposable
{
    private const int SmoothingSamples = 4;

    // Drivers of virtual machines may offer OpenGL 3.3 without the multisampling that belongs to it.
    private readonly bool _canSmooth = Gl.GetInteger(GLEnum.MaxSamples) >= SmoothingSamples;

    private Vector2 _windowSize;
    private (int Width, int Height, int Samples) _shape;
    private Buffer _drawn;

    // Samples can only be resolved into a buffer of the same format, which the window's need not be.
    private Buffer _resolved;

    /// <summary>The size at which the world is drawn, in pixels.</summary>
    public Vector2 Size => new(_shape.Width, _shape.Height);

    /// <summary>Makes it the render target.</summary>
    public void Begin(Vector2 windowSize)
    {
        var size = Vector2.Round(windowSize * Quality.WorldScale);
        var shape = ((int)size.X, (int)size.Y, Quality.SmoothsEdges && _canSmooth ? SmoothingSamples : 0);
        if (shape != _shape || windowSize != _windowSize)
        {
            Dispose();
            (_shape, _windowSize) = (shape, windowSize);
            _drawn = _shape.Samples > 0 || size != windowSize ? Create(_shape.Samples, hasDepth: true) : default;
            _resolved = _shape.Samples > 0 ? Create(samples: 0, hasDepth: false) : default;
        }
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _drawn.Framebuffer);
        Gl.Viewport(0, 0, (uint)_shape.Width, (uint)_shape.Height);
    }

    /// <summary>Merges the samples of each pixel into one, so that passes over the whole picture cost a fraction.</summary>
    public void Resolve()
    {
        if (_resolved.Framebuffer == 0)
            return;
        Blit(_drawn.Framebuffer, _resolved.Framebuffer, _shape.Width, _shape.Height);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _resolved.Framebuffer);
    }

    /// <summary>Puts what was drawn into the window.</summary>
    public void Show()
    {
        if (_drawn.Framebuffer == 0)
            return;
        Blit(_resolved.Framebuffer != 0 ? _resolved.Framebuffer : _drawn.Framebuffer, 0, (int)_windowSize.X, (int)_windowSize.Y);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }

    public void Dispose()
    {
        Unload(_drawn);
        Unload(_resolved);
    }

    private void Blit(uint from, uint to, int width, int height)
    {
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, _shape.Width, _shape.Height, 0, 0, width, height, ClearBufferMask.ColorBufferBit,
            width == _shape.Width ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
    }

    private Buffer Create(int samples, bool hasDepth)
    {
        var framebuffer = Gl.GenFramebuffer();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        var color = Attach(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
        var depth = hasDepth ? Attach(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24) : 0;
        if (Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) != GLEnum.FramebufferComplete)
            Log.Error($"The graphics card cannot draw the world at {_shape.Width} x {_shape.Height} with {samples} samples.");
        return new(framebuffer, color, depth);

        uint Attach(FramebufferAttachment place, InternalFormat format) =>
            GpuPicture.AttachRenderbuffer(place, format, _shape.Width, _shape.Height, samples);
    }

    private static void Unload(Buffer buffer)
    {
        Gl.DeleteFramebuffer(buffer.Framebuffer);
        Gl.DeleteRenderbuffer(buffer.Color);
        Gl.DeleteRenderbuffer(buffer.Depth);
    }

    private readonly record struct Buffer(uint Framebuffer, uint Color, uint Depth);
}
