using System.Numerics;
using Silk.NET.OpenGL;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// The shadows as a map of the ground: every thing is slid down the sun's rays to height 0, and the map keeps how high
/// the topmost one was. Stored as exponentials, the heights can be blurred, which gives soft edges with one look-up.
/// </summary>
internal sealed class ShadowMap : IDisposable
{
    private readonly GpuProgram _blur = new("fill.vert", "blur.frag");
    private readonly ScreenFill _fill;
    private readonly GpuPicture?[] _pictures = new GpuPicture?[2];
    private int _size;

    public ShadowMap(ScreenFill fill) => _fill = fill;

    /// <summary>Middle of the covered square on the ground, and half its edge.</summary>
    public Vector3 Area { get; private set; }

    public uint Texture => _pictures[0]!.Texture;

    /// <summary>Points the map at what a camera sees of the ground, and makes it the render target.</summary>
    public void Begin(int size, Vector2 middle, float reach)
    {
        if (size != _size)
            Resize(size);
        // The area moves in steps of whole texels, so that the shadows' edges stand still while the camera moves.
        reach = MathF.Ceiling(reach / 4) * 4;
        var step = reach * 2 / size * 4;
        Area = new(MathF.Round(middle.X / step) * step, MathF.Round(middle.Y / step) * step, reach);
        _pictures[0]!.Bind();
        Gl.ClearColor(1, 1, 1, 1);
        Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
    }

    public void Finish()
    {
        Gl.Disable(EnableCap.DepthTest);
        Gl.Disable(EnableCap.Blend);
        _blur.Use();
        Blur(1, 0, new(1f / _size, 0));
        Blur(0, 1, new(0, 1f / _size));
        Gl.Enable(EnableCap.Blend);
        Gl.Enable(EnableCap.DepthTest);
    }

    public void Dispose()
    {
        _blur.Dispose();
        Unload();
    }

    private void Blur(int to, int from, Vector2 step)
    {
        _pictures[to]!.Bind();
        _blur.SetTexture("source", 0, _pictures[from]!.Texture);
        _blur.Set("stride", step);
        _fill.Draw();
    }

    private void Resize(int size)
    {
        Unload();
        _size = size;
        for (var i = 0; i < _pictures.Length; i++)
        {
            _pictures[i] = new(size, size, TexelFormat.Float, hasDepth: i == 0);
            if (!_pictures[i]!.IsUsable)
                Log.Warning("The graphics card cannot draw soft shadows.");
        }
    }

    private void Unload()
    {
        foreach (var picture in _pictures)
            picture?.Dispose();
    }
}
