using Silk.NET.OpenGL;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>A texture that can be drawn into.</summary>
internal sealed unsafe class GpuPicture : IDisposable
{
    private readonly uint _framebuffer = Gl.GenFramebuffer();
    private readonly uint _depth;
    private readonly (int Width, int Height) _size;

    public GpuPicture(int width, int height, TexelFormat format, bool hasDepth)
    {
        _size = (width, height);
        Texture = format.CreateTexture(width, height, null);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _framebuffer);
        Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Texture, 0);
        if (hasDepth)
            _depth = AttachRenderbuffer(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24, width, height, samples: 0);
        IsUsable = Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }

    public uint Texture { get; }

    /// <summary>The graphics card can draw into textures of this kind.</summary>
    public bool IsUsable { get; }

    /// <summary>Attaches a renderbuffer to the current framebuffer: it is drawn into, but never read as a texture.</summary>
    public static uint AttachRenderbuffer(FramebufferAttachment place, InternalFormat format, int width, int height, int samples)
    {
        var buffer = Gl.GenRenderbuffer();
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)width, (uint)height);
        Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }

    /// <summary>Makes it the render target.</summary>
    public void Bind()
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _framebuffer);
        Gl.Viewport(0, 0, (uint)_size.Width, (uint)_size.Height);
    }

    public void Dispose()
    {
        Gl.DeleteFramebuffer(_framebuffer);
        Gl.DeleteRenderbuffer(_depth);
        Gl.DeleteTexture(Texture);
    }
}
