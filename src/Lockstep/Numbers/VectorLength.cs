using System.Numerics;

namespace Thornmaw.Lockstep;

/// <summary>Lengths and unit vectors from raw components, because squaring in fixed point would lose precision.</summary>
internal static class VectorLength
{
    private const int SafeBits = 30;

    public static long Of(long x, long y, long z)
    {
        var excess = Bits(x, y, z) - SafeBits;
        if (excess <= 0)
            return Root(x, y, z);
        var length = Root(x >> excess, y >> excess, z >> excess);
        return length > long.MaxValue >> excess ? long.MaxValue : length << excess;
    }

    public static void Normalize(ref long x, ref long y, int fractionalBits)
    {
        var z = 0L;
        Normalize(ref x, ref y, ref z, fractionalBits);
    }

    public static void Normalize(ref long x, ref long y, ref long z, int fractionalBits = FP.FractionalBits)
    {
        // All vectors are brought to the same size first: a tiny one would otherwise lose its direction.
        var excess = Bits(x, y, z) - SafeBits;
        if (excess == -SafeBits)
            return;
        if (excess > 0)
        {
            x >>= excess;
            y >>= excess;
            z >>= excess;
        }
        else
        {
            x <<= -excess;
            y <<= -excess;
            z <<= -excess;
        }
        var length = Root(x, y, z);
        x = Divide(x, length, fractionalBits);
        y = Divide(y, length, fractionalBits);
        z = Divide(z, length, fractionalBits);
    }

    private static long Root(long x, long y, long z) => (long)Wide.SquareRoot((ulong)(x * x + y * y + z * z));

    private static long Divide(long part, long length, int fractionalBits)
    {
        var half = part < 0 ? -(length >> 1) : length >> 1;
        return ((part << fractionalBits) + half) / length;
    }

    /// <summary>How many bits the largest component takes without its sign.</summary>
    private static int Bits(long x, long y, long z) =>
        64 - BitOperations.LeadingZeroCount(Size(x) | Size(y) | Size(z));

    private static ulong Size(long value) => (ulong)(value < 0 ? -value : value);
}
