using SkiaSharp;

namespace Thornmaw.Engine;

public enum RenderFormat { Color, OneByte }

/// <summary>A picture that cameras and passes draw into.</summary>
public sealed class RenderTexture : Texture
{
    private static readonly List<RenderTexture> Spare = [];

    public RenderTexture(int width, int height, int depthBits = 16, RenderFormat format = RenderFormat.Color) : base(width, height) =>
        (DepthBits, Format) = (depthBits, format);

    public int DepthBits { get; }

    /// <summary>Released to the pool, and not yet taken again.</summary>
    public bool IsSpare => Spare.Contains(this);

    /// <summary>The texture as an image that the interface can draw; the window keeps it up to date.</summary>
    public SKImage? Image { get; set; }

    public RenderFormat Format { get; }

    /// <summary>A texture for temporary use: a released one if one fits, or else a new one.</summary>
    public static RenderTexture GetTemporary(int width, int height, int depthBits = 0, RenderFormat format = RenderFormat.Color)
    {
        var index = Spare.FindIndex(spare => spare.Width == width && spare.Height == height && spare.DepthBits == depthBits && spare.Format == format);
        if (index < 0)
            return new RenderTexture(width, height, depthBits, format);
        var texture = Spare[index];
        Spare.RemoveAt(index);
        return texture;
    }

    public static void ReleaseTemporary(RenderTexture? texture)
    {
        if (texture.IsAlive() && !Spare.Contains(texture))
            Spare.Add(texture);
    }

    /// <summary>Takes the texture out of the pool, because its memory has been freed.</summary>
    public void Drop()
    {
        Spare.Remove(this);
        Image?.Dispose();
        Image = null;
        Destroy();
    }
}
