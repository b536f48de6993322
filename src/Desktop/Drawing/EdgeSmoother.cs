using System.Numerics;
using Silk.NET.OpenGL;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// Smooths the edges in a picture without multisampling: in the world at the lowest quality, and in what a camera draws for the
/// interface. For a software renderer, that costs a fraction of multisampling.
/// </summary>
internal sealed class EdgeSmoother(ScreenFill fill) : IDisposable
{
    /// <summary>The inked outline reaches beyond the surfaces that it surrounds.</summary>
    private const float MarginPixels = 4;

    private readonly GpuProgram _program = new("fill.vert", "smooth.frag");
    private (uint Texture, int Width, int Height) _rough;

    /// <summary>Smooths a part of the current render target.</summary>
    /// <param name="size">Of the whole picture.</param>
    /// <param name="part">Where there may be edges, from 0 to 1 each way.</param>
    public void Smooth(Vector2 size, (Vector2 Low, Vector2 High) part)
    {
        var margin = new Vector2(MarginPixels);
        var (low, high) = (Vector2.Max(part.Low * size - margin, Vector2.Zero), Vector2.Min(part.High * size + margin, size));
        var (x, y, width, height) = ((int)low.X, (int)low.Y, (int)(high.X - low.X), (int)(high.Y - low.Y));
        if (width <= 0 || height <= 0)
            return;
        MakeRoom(width, height);
        Gl.BindTexture(TextureTarget.Texture2D, _rough.Texture);
        Gl.CopyTexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, x, y, (uint)width, (uint)height);
        Gl.Viewport(x, y, (uint)width, (uint)height);
        Gl.Disable(EnableCap.DepthTest);
        Gl.Disable(EnableCap.Blend);
        _program.Use();
        _program.SetTexture("source", 0, _rough.Texture);
        _program.Set("corner", new Vector2(x, y));
        _program.Set("size", new Vector2(width, height));
        fill.Draw();
        Gl.Enable(EnableCap.Blend);
        Gl.Enable(EnableCap.DepthTest);
    }

    public void Dispose()
    {
        _program.Dispose();
        Gl.DeleteTexture(_rough.Texture);
    }

    private unsafe void MakeRoom(int width, int height)
    {
        if (width <= _rough.Width && height <= _rough.Height)
            return;
        Gl.DeleteTexture(_rough.Texture);
        (width, height) = (Math.Max(width, _rough.Width), Math.Max(height, _rough.Height));
        _rough = (TexelFormat.Rgba8.CreateTexture(width, height, null), width, height);
    }
}
