using System.Numerics;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// A picture of a whole map's ground. Painting the ground is the most expensive part of a frame, and where the world is
/// drawn smaller than the window, a prepared picture looks the same.
/// </summary>
internal sealed class GroundPicture : IDisposable
{
    // The depth gets fewer pixels, because a match is seen at a slant.
    private static readonly Vector2 PixelsPerMetre = new(18, 16);

    /// <summary>The world is drawn small and then enlarged, which blurs it. Sharper ground makes up for that.</summary>
    private const float Sharpness = 2.4f;

    /// <summary>Rows that are painted at once, before they are sharpened: all together would take forty megabytes.</summary>
    private const int BandHeight = 256;

    private readonly GpuPicture _picture;

    /// <param name="usePaint">Makes the shader that paints the ground the current one.</param>
    public GroundPicture(GroundMap map, ScreenFill fill, Action usePaint)
    {
        Map = map;
        var (width, height) = ((int)(map.Size.X * PixelsPerMetre.X), (int)(map.Size.Y * PixelsPerMetre.Y));
        // A software renderer keeps its textures in the game's own memory, and this one has eight million pixels.
        _picture = new(width, height, IsSoftware ? TexelFormat.Rgb565 : TexelFormat.Rgba8, hasDepth: false);
        if (!_picture.IsUsable)
            Log.Error($"The graphics card cannot paint the ground as a picture of {width} x {height}.");
        using var sharpen = new GpuProgram("fill.vert", "sharpen.frag");
        using var band = new GpuPicture(width, BandHeight + 2, TexelFormat.Rgba8, hasDepth: false);
        for (var row = 0; row < height; row += BandHeight)
        {
            // The band has one more row on each side, because sharpening needs the neighbours of the outermost rows.
            band.Bind();
            Gl.Viewport(0, 1 - row, (uint)width, (uint)height);
            usePaint();
            fill.Draw();
            _picture.Bind();
            Gl.Viewport(0, row, (uint)width, BandHeight);
            sharpen.Use();
            sharpen.SetTexture("source", 0, band.Texture);
            sharpen.Set("rowShift", 1 - row);
            sharpen.Set("rows", height);
            sharpen.Set("sharpness", Sharpness);
            fill.Draw();
        }
    }

    public GroundMap Map { get; }

    public uint Texture => _picture.Texture;

    public void Dispose() => _picture.Dispose();
}
