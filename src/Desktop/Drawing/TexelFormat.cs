using Silk.NET.OpenGL;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>How a texture keeps its texels on the graphics card, and how they lie in the memory that they come from.</summary>
internal readonly record struct TexelFormat(InternalFormat OnCard, PixelFormat Parts, PixelType Part)
{
    public static readonly TexelFormat Rgba8 = new(InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte);
    public static readonly TexelFormat Rgb565 = new(InternalFormat.Rgb565, PixelFormat.Rgb, PixelType.UnsignedShort565);
    public static readonly TexelFormat Gray8 = new(InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte);
    public static readonly TexelFormat Float = new(InternalFormat.R32f, PixelFormat.Red, PixelType.Float);
    public static readonly TexelFormat FourHalves = new(InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat);
    public static readonly TexelFormat FourFloats = new(InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float);

    /// <param name="data">Null leaves the texture empty.</param>
    /// <param name="blurs">Whether the texture is interpolated between its texels.</param>
    public unsafe uint CreateTexture(int width, int height, void* data, bool blurs = true, bool repeats = false)
    {
        var texture = Gl.GenTexture();
        Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.TexImage2D(TextureTarget.Texture2D, 0, OnCard, (uint)width, (uint)height, 0, Parts, Part, data);
        Set(TextureParameterName.TextureMinFilter, blurs ? GLEnum.Linear : GLEnum.Nearest);
        Set(TextureParameterName.TextureMagFilter, blurs ? GLEnum.Linear : GLEnum.Nearest);
        Set(TextureParameterName.TextureWrapS, repeats ? GLEnum.Repeat : GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, repeats ? GLEnum.Repeat : GLEnum.ClampToEdge);
        if (this == Gray8)
        {
            Set(TextureParameterName.TextureSwizzleG, GLEnum.Red);
            Set(TextureParameterName.TextureSwizzleB, GLEnum.Red);
        }
        return texture;

        static void Set(TextureParameterName name, GLEnum value) => Gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
    }

    /// <summary>Writes the texture's first rows anew.</summary>
    public unsafe void Update(uint texture, int width, int height, void* data)
    {
        Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, (uint)width, (uint)height, Parts, Part, data);
    }
}
