using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Smooth random values from 0 to 1 that depend on nothing but the place.</summary>
public static class Noise
{
    public static float At(Vector3 place)
    {
        var cell = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
        var part = place - cell;
        part = part * part * (new Vector3(3) - 2 * part);
        var (x, y, z) = ((int)cell.X, (int)cell.Y, (int)cell.Z);
        return Mix(
            Mix(Mix(Corner(x, y, z), Corner(x + 1, y, z), part.X), Mix(Corner(x, y + 1, z), Corner(x + 1, y + 1, z), part.X), part.Y),
            Mix(Mix(Corner(x, y, z + 1), Corner(x + 1, y, z + 1), part.X), Mix(Corner(x, y + 1, z + 1), Corner(x + 1, y + 1, z + 1), part.X), part.Y),
            part.Z);
    }

    private static float Mix(float a, float b, float t) => a + (b - a) * t;

    private static float Corner(int x, int y, int z)
    {
        var bits = (uint)(x * 73856093 ^ y * 19349663 ^ z * 83492791);
        bits = (bits ^ bits >> 15) * 0x2C1B3C6D;
        bits = (bits ^ bits >> 12) * 0x297A2D39;
        return (bits >> 8 & 0xFFFFFF) / 16777215f;
    }
}
