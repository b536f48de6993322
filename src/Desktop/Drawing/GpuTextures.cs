using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Textures on the graphics card.</summary>
internal sealed unsafe class GpuTextures : IDisposable
{
    private readonly Dictionary<Texture, (uint Id, int Version)> _known = [];

    /// <summary>The card's name for a texture, sent again when it changed. No texture is plain white.</summary>
    public uint Get(Texture? texture)
    {
        if (texture is null) return Rlgl.GetTextureIdDefault();
        if (_known.TryGetValue(texture, out var known) && known.Version == texture.Version) return known.Id;
        var format = texture.Numbers is null ? PixelFormat.UncompressedR8G8B8A8 : PixelFormat.UncompressedR32G32B32A32;
        fixed (byte* pixels = texture.Pixels)
        fixed (float* numbers = texture.Numbers)
        {
            var points = numbers is null ? (void*)pixels : numbers;
            if (known.Id != 0) Rlgl.UpdateTexture(known.Id, 0, 0, texture.Width, texture.Height, format, points);
            else known.Id = Load(texture, points, format);
        }
        _known[texture] = (known.Id, texture.Version);
        return known.Id;
    }

    public void Dispose()
    {
        foreach (var (id, _) in _known.Values) Rlgl.UnloadTexture(id);
    }

    private static uint Load(Texture texture, void* points, PixelFormat format)
    {
        var id = Rlgl.LoadTexture(points, texture.Width, texture.Height, format, 1);
        var wrap = texture.Repeats ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP;
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_S, wrap);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_T, wrap);
        return id;
    }
}
