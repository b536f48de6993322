using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Textures on the graphics card.</summary>
internal sealed unsafe class GpuTextures : IDisposable
{
    private readonly Dictionary<Texture, (uint Id, int Version, long LastUse)> _known = [];
    private readonly Dictionary<RenderTexture, Target> _targets = [];

    /// <summary>Number of the present frame.</summary>
    public long Frame { get; set; }

    /// <summary>Pictures that cameras and passes have drawn into.</summary>
    public Dictionary<RenderTexture, Target> Targets => _targets;

    /// <summary>The texture's id; it is uploaded again when it has changed. No texture is plain white.</summary>
    public uint Get(Texture? texture)
    {
        if (texture is null)
            return Rlgl.GetTextureIdDefault();
        if (texture is RenderTexture target)
            return TargetOf(target).Texture;
        if (_known.TryGetValue(texture, out var known) && known.Version == texture.Version)
        {
            if (known.LastUse != Frame)
                _known[texture] = known with { LastUse = Frame };
            return known.Id;
        }
        var format = texture.Numbers is null ? PixelFormat.UncompressedR8G8B8A8 : PixelFormat.UncompressedR16G16B16A16;
        fixed (byte* pixels = texture.Pixels)
        fixed (Half* numbers = texture.Numbers)
        {
            var data = numbers is null ? (void*)pixels : numbers;
            if (known.Id != 0)
                Rlgl.UpdateTexture(known.Id, 0, 0, texture.Width, texture.Height, format, data);
            else
                known.Id = Load(texture, data, format);
        }
        _known[texture] = (known.Id, texture.Version, Frame);
        return known.Id;
    }

    /// <summary>Puts a texture where shaders read it.</summary>
    public static void Attach(int slot, uint texture)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        Rlgl.ActiveTextureSlot(0);
    }

    /// <summary>Makes a render texture, or the screen, the render target.</summary>
    public void Bind(RenderTexture? target, int screenWidth, int screenHeight)
    {
        if (target is null)
            Rlgl.DisableFramebuffer();
        else
            Rlgl.EnableFramebuffer(TargetOf(target).Framebuffer);
        Rlgl.Viewport(0, 0, target?.Width ?? screenWidth, target?.Height ?? screenHeight);
    }

    /// <summary>Gives back what was last used before a frame, and render textures that nobody holds any more.</summary>
    public void ForgetUnused(long before)
    {
        foreach (var (texture, known) in _known)
        {
            if (known.LastUse >= before)
                continue;
            Rlgl.UnloadTexture(known.Id);
            _known.Remove(texture);
        }
        foreach (var (texture, target) in _targets)
        {
            if (texture.IsAlive() && !texture.IsSpare)
                continue;
            texture.Drop();
            Unload(target);
            _targets.Remove(texture);
        }
    }

    public void Dispose()
    {
        foreach (var target in _targets.Values)
            Unload(target);
        foreach (var (id, _, _) in _known.Values)
            Rlgl.UnloadTexture(id);
    }

    private static void Unload(Target target)
    {
        Rlgl.UnloadTexture(target.Texture);
        Rlgl.UnloadFramebuffer(target.Framebuffer);
    }

    private Target TargetOf(RenderTexture texture)
    {
        if (_targets.TryGetValue(texture, out var known))
            return known;
        var buffer = Rlgl.LoadFramebuffer();
        var format = texture.Format switch
        {
            RenderFormat.OneByte => PixelFormat.UncompressedGrayscale,
            RenderFormat.Rgb565 => PixelFormat.UncompressedR5G6B5,
            _ => PixelFormat.UncompressedR8G8B8A8,
        };
        var picture = Load(texture, null, format);
        Rlgl.FramebufferAttach(buffer, picture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        if (texture.DepthBits > 0)
            Rlgl.FramebufferAttach(buffer, Rlgl.LoadTextureDepth(texture.Width, texture.Height, true),
                FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
        if (!Rlgl.FramebufferComplete(buffer))
            Log.Error($"The graphics card cannot draw into '{texture.Name}' ({texture.Width} x {texture.Height}).");
        return _targets[texture] = new(buffer, picture);
    }

    private static uint Load(Texture texture, void* data, PixelFormat format)
    {
        var id = Rlgl.LoadTexture(data, texture.Width, texture.Height, format, 1);
        var wrap = texture.Repeats ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP;
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_S, wrap);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_T, wrap);
        return id;
    }

    public readonly record struct Target(uint Framebuffer, uint Texture);
}
