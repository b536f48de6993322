using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Random numbers for everything that is only seen and heard. The match has a generator of its own, equal on every
/// machine.
/// </summary>
public static class Dice
{
    private static Random _random = new();

    /// <summary>Makes the numbers that follow repeatable.</summary>
    public static void Seed(int seed) => _random = new(seed);

    /// <summary>A whole number from <paramref name="lowest"/> up to, but not including, <paramref name="top"/>.</summary>
    public static int Range(int lowest, int top) => top <= lowest ? lowest : _random.Next(lowest, top);

    public static float Range(float lowest, float highest) => lowest + (highest - lowest) * _random.NextSingle();

    /// <summary>Evenly spread within a ball of radius 1.</summary>
    public static Vector3 InUnitSphere()
    {
        while (true)
        {
            var point = new Vector3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
            if (point.LengthSquared() <= 1)
                return point;
        }
    }
}
