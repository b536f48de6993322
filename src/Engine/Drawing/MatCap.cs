using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Pictures of lit balls ("matcaps"). A body that wears one takes on the ball's light, whatever the sun does.</summary>
public static class MatCap
{
    /// <summary>Bright at the edges and dark in the middle: marks a target.</summary>
    public static Texture Rim { get; } = Paint("Rim", static (_, edge) => 0.25f + 1.1f * Smooth(edge, 0.45f, 0.95f));

    /// <summary>Bright all over, with a little shading left: for a body that is hit.</summary>
    public static Texture Flash { get; } = Paint("Flash", static (height, edge) => 0.85f + 0.15f * height + 0.2f * Smooth(edge, 0.6f, 1));

    private static Texture Paint(string name, Func<float, float, float> light)
    {
        const int size = 64;
        var pixels = new byte[size * size * 4];
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
            {
                var place = new Vector2(x + 0.5f, y + 0.5f) / size * 2 - Vector2.One;
                var bright = (byte)(Math.Clamp(light(place.Y * 0.5f + 0.5f, MathF.Min(place.Length(), 1)), 0, 1) * 255);
                pixels.AsSpan((y * size + x) * 4, 4).Fill(bright);
                pixels[(y * size + x) * 4 + 3] = 255;
            }
        return new Texture(size, size, pixels) { Name = $"MatCap {name}" };
    }

    private static float Smooth(float value, float from, float to)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
