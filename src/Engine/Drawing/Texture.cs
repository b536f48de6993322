using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>A picture that surfaces can wear: four bytes a point (red, green, blue, opacity), lowest row last.</summary>
public class Texture : DataAsset
{
    private static readonly ConditionalWeakTable<Sprite, Texture> Painted = [];

    public Texture(int width, int height, byte[]? pixels = null)
    {
        if (pixels is not null && pixels.Length != width * height * 4)
            throw new ArgumentException($"{width} x {height} points need {width * height * 4} bytes, not {pixels.Length}.", nameof(pixels));
        (Width, Height) = (width, height);
        Pixels = pixels ?? [];
    }

    /// <summary>Four signed numbers a point, for maps that shaders calculate with.</summary>
    public Texture(int width, int height, Half[] numbers) : this(width, height) => Numbers = numbers;

    /// <summary>A picture of the interface, for surfaces in the world.</summary>
    public static Texture Of(Sprite sprite)
    {
        if (Painted.TryGetValue(sprite, out var known))
            return known;
        var image = sprite.ImageFor(256);
        var pixels = new byte[image.Width * image.Height * 4];
        var form = new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        unsafe
        {
            fixed (byte* first = pixels)
                image.ReadPixels(form, (nint)first, image.Width * 4, 0, 0);
        }
        var texture = new Texture(image.Width, image.Height, pixels) { Name = sprite.Name };
        Painted.Add(sprite, texture);
        return texture;
    }

    public int Width { get; }
    public int Height { get; }
    public byte[] Pixels { get; }

    public Half[]? Numbers { get; }

    /// <summary>Repeats beyond its edges instead of stretching the last row of pixels.</summary>
    public bool Repeats { get; set; }

    /// <summary>Grows when the pixels were changed in place, so that copies on the graphics card can follow.</summary>
    public int Version { get; private set; }

    public void Changed() => Version++;
}
