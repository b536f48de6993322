using Silk.NET.OpenGL;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;
using Texture = Thornmaw.Engine.Texture;

namespace Thornmaw.Desktop;

/// <summary>Textures on the graphics card.</summary>
internal sealed unsafe class GpuTextures : IDisposable
{
    private readonly Dictionary<Texture, (uint Id, int Version, long LastUse)> _known = [];
    private readonly Dictionary<RenderTexture, GpuPicture> _pictures = [];
    private readonly uint _white;

    public GpuTextures()
    {
        var white = uint.MaxValue;
        _white = TexelFormat.Rgba8.CreateTexture(1, 1, &white);
    }

    /// <summary>Number of the present frame.</summary>
    public long Frame { get; set; }

    /// <summary>What cameras and passes have drawn into.</summary>
    public IReadOnlyDictionary<RenderTexture, GpuPicture> Pictures => _pictures;

    /// <summary>The texture's id; it is uploaded again when it has changed. Null stands for plain white.</summary>
    public uint Get(Texture? texture)
    {
        if (texture is null)
            return _white;
        if (texture is RenderTexture picture)
            return PictureOf(picture).Texture;
        if (_known.TryGetValue(texture, out var known) && known.Version == texture.Version)
        {
            if (known.LastUse != Frame)
                _known[texture] = known with { LastUse = Frame };
            return known.Id;
        }
        var format = texture.Numbers is null ? TexelFormat.Rgba8 : TexelFormat.FourHalves;
        fixed (byte* pixels = texture.Pixels)
        fixed (Half* numbers = texture.Numbers)
        {
            var data = numbers is null ? (void*)pixels : numbers;
            if (known.Id != 0)
                format.Update(known.Id, texture.Width, texture.Height, data);
            else
                known.Id = format.CreateTexture(texture.Width, texture.Height, data, repeats: texture.Repeats);
        }
        _known[texture] = (known.Id, texture.Version, Frame);
        return known.Id;
    }

    /// <summary>Binds a texture to a slot, from which shaders read it.</summary>
    public static void Attach(int slot, uint texture)
    {
        Gl.ActiveTexture(TextureUnit.Texture0 + slot);
        Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gl.ActiveTexture(TextureUnit.Texture0);
    }

    /// <summary>Makes a render texture the render target.</summary>
    public void Bind(RenderTexture target) => PictureOf(target).Bind();

    /// <summary>Deletes the textures last used before a frame, and render textures that nobody holds any more.</summary>
    public void ForgetUnused(long before)
    {
        foreach (var (texture, known) in _known)
        {
            if (known.LastUse >= before)
                continue;
            Gl.DeleteTexture(known.Id);
            _known.Remove(texture);
        }
        foreach (var (texture, picture) in _pictures)
        {
            if (texture.IsAlive() && !texture.IsSpare)
                continue;
            texture.Drop();
            picture.Dispose();
            _pictures.Remove(texture);
        }
    }

    public void Dispose()
    {
        foreach (var picture in _pictures.Values)
            picture.Dispose();
        foreach (var (id, _, _) in _known.Values)
            Gl.DeleteTexture(id);
        Gl.DeleteTexture(_white);
    }

    private GpuPicture PictureOf(RenderTexture texture)
    {
        if (_pictures.TryGetValue(texture, out var known))
            return known;
        var format = texture.Format == RenderFormat.OneByte ? TexelFormat.Gray8 : TexelFormat.Rgba8;
        var picture = new GpuPicture(texture.Width, texture.Height, format, texture.DepthBits > 0);
        if (!picture.IsUsable)
            Log.Error($"The graphics card cannot draw into '{texture.Name}' ({texture.Width} x {texture.Height}).");
        return _pictures[texture] = picture;
    }
}
