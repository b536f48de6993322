using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>
/// The shadows as a map of the ground: every thing is slid down the sun's rays to height 0, and the map keeps how high
/// the topmost one was. Kept as an exponential, the map can be blurred, which makes its edges soft with one look-up.
/// </summary>
internal sealed unsafe class ShadowMap : IDisposable
{
    private readonly GpuProgram _blur = new("fill.vert", "blur.frag");
    private readonly ScreenFill _fill;
    private readonly Target[] _targets = new Target[2];
    private int _size;

    public ShadowMap(ScreenFill fill) => _fill = fill;

    /// <summary>Middle of the covered square on the ground, and half its edge.</summary>
    public Vector3 Area { get; private set; }

    public uint Texture => _targets[0].Texture;

    /// <summary>Points the map at what a camera sees of the ground and makes it the target.</summary>
    public void Begin(int size, Vector2 middle, float reach)
    {
        if (size != _size)
            Resize(size);
        // In steps of whole texels the edges stand still while the camera moves.
        reach = MathF.Ceiling(reach / 4) * 4;
        var step = reach * 2 / size * 4;
        Area = new(MathF.Round(middle.X / step) * step, MathF.Round(middle.Y / step) * step, reach);
        Bind(0);
        Rlgl.ClearColor(255, 255, 255, 255);
        Rlgl.ClearScreenBuffers();
    }

    public void Finish()
    {
        Rlgl.DisableDepthTest();
        Rlgl.DisableColorBlend();
        _blur.Use();
        Blur(1, 0, new(1f / _size, 0));
        Blur(0, 1, new(0, 1f / _size));
        Rlgl.EnableColorBlend();
        Rlgl.EnableDepthTest();
        Rlgl.DisableFramebuffer();
    }

    public void Dispose()
    {
        _blur.Dispose();
        Unload();
    }

    private void Blur(int to, int from, Vector2 step)
    {
        Bind(to);
        _blur.SetTexture("source", 0, _targets[from].Texture);
        _blur.Set("stride", step);
        _fill.Draw();
    }

    private void Bind(int target)
    {
        Rlgl.EnableFramebuffer(_targets[target].Framebuffer);
        Rlgl.Viewport(0, 0, _size, _size);
    }

    private void Resize(int size)
    {
        Unload();
        _size = size;
        for (var i = 0; i < 2; i++)
        {
            var buffer = Rlgl.LoadFramebuffer();
            var texture = Rlgl.LoadTexture(null, size, size, PixelFormat.UncompressedR32, 1);
            Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
            Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
            Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
            Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
            Rlgl.FramebufferAttach(buffer, texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
            var depth = i == 0 ? Rlgl.LoadTextureDepth(size, size, true) : 0;
            if (depth != 0)
                Rlgl.FramebufferAttach(buffer, depth, FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
            if (!Rlgl.FramebufferComplete(buffer))
                Log.Warning("The graphics card cannot draw soft shadows.");
            _targets[i] = new(buffer, texture);
        }
    }

    private void Unload()
    {
        foreach (var target in _targets)
        {
            if (target.Framebuffer == 0)
                continue;
            Rlgl.UnloadTexture(target.Texture);
            Rlgl.UnloadFramebuffer(target.Framebuffer);
        }
    }

    private readonly record struct Target(uint Framebuffer, uint Texture);
}
