using SDL;
using Silk.NET.OpenGL;

namespace Thornmaw.Desktop;

/// <summary>OpenGL 3.3 in the open window. Its functions are called as <see cref="Gl"/>, with a "using static" of this class.</summary>
internal static class OpenGl
{
    private const uint TextureSlots = 8;

    public static GL Gl { get; private set; } = null!;

    /// <summary>The graphics card, or what stands in for one, in its driver's words.</summary>
    public static string Renderer { get; private set; } = "";

    /// <summary>The processor draws every pixel.</summary>
    public static bool IsSoftware { get; private set; }

    /// <summary>Runs once the window's context is the current one.</summary>
    public static void Connect()
    {
        Gl = GL.GetApi(static name => SDL3.SDL_GL_GetProcAddress(name));
        Renderer = Gl.GetStringS(StringName.Renderer);
        IsSoftware = ((string[])["llvmpipe", "softpipe", "Software", "Basic Render"])
            .Any(static name => Renderer.Contains(name, StringComparison.OrdinalIgnoreCase));
        Gl.DepthFunc(DepthFunction.Lequal);
        TakeBack();
    }

    /// <summary>Restores the OpenGL state that the world's drawing expects, after Skia has drawn the interface.</summary>
    public static void TakeBack()
    {
        // Skia's sampler objects would overrule how the world's textures are read: one that expects mipmaps makes a texture without them black.
        for (uint slot = 0; slot < TextureSlots; slot++)
            Gl.BindSampler(slot, 0);
        Gl.ActiveTexture(TextureUnit.Texture0);
        Gl.Disable(EnableCap.DepthTest);
        Gl.Disable(EnableCap.StencilTest);
        Gl.Disable(EnableCap.ScissorTest);
        Gl.Enable(EnableCap.CullFace);
        Gl.CullFace(TriangleFace.Back);
        Gl.Enable(EnableCap.Blend);
        Gl.BlendEquation(BlendEquationModeEXT.FuncAdd);
        BlendBy(BlendingFactor.SrcAlpha);
    }

    /// <summary>Sets the blend factor of new colours. What is there already is multiplied by 1 minus their opacity.</summary>
    public static void BlendBy(BlendingFactor factor) => Gl.BlendFunc(factor, BlendingFactor.OneMinusSrcAlpha);
}
