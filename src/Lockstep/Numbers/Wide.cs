using System.Numerics;
using System.Runtime.CompilerServices;

// Math is banned for its floating-point functions. Only its exact integer product of two longs is used here.
#pragma warning disable RS0030

namespace Thornmaw.Lockstep;

/// <summary>Integer arithmetic that needs more than 64 bits on the way to a 64-bit result.</summary>
internal static class Wide
{
    /// <summary>(a × b) ÷ 2^16, cut towards zero.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long MultiplyShift(long a, long b)
    {
        var high = Math.BigMul(a, b, out var low);
        // A negative product is lifted by just under one unit, which turns the shift's rounding down into cutting.
        var lift = (ulong)(high >> 63) & 0xFFFF;
        var lifted = (ulong)low + lift;
        high += lifted < lift ? 1 : 0;
        return (high << 48) | (long)(lifted >> 16);
    }

    /// <summary>(a × 2^16) ÷ b, cut towards zero.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long ShiftDivide(long a, long b)
    {
        const long safe = 1L << 46;
        return (ulong)(a + safe) < (ulong)safe * 2 ? (a << 16) / b : (long)(((Int128)a << 16) / b);
    }

    public static ulong MultiplyHigh(ulong a, ulong b) => Math.BigMul(a, b, out _);

    /// <summary>The whole square root: the largest r with r × r ≤ n.</summary>
    public static ulong SquareRoot(ulong n)
    {
        if (n == 0)
            return 0;
        // Scaled so that its top two bits aren't both empty, the number has a root of exactly 32 bits. A table gives
        // the first 8 of them, and each of the two steps of Newton's method doubles the good ones.
        var shift = BitOperations.LeadingZeroCount(n) & ~1;
        var scaled = n << shift;
        var guess = (uint)FirstBits[(int)(scaled >> 56) - 64];
        guess = (guess << 7) + ((uint)(scaled >> 41) / guess);
        var root = (((ulong)guess << 15) + (scaled >> 17) / guess) >> (shift / 2);
        // The last step may end one too high, or at 2^32.
        if (root > uint.MaxValue)
            root = uint.MaxValue;
        while (root * root > n)
            root--;
        while (root < uint.MaxValue && (root + 1) * (root + 1) <= n)
            root++;
        return root;
    }

    /// <summary>For 64 ≤ i &lt; 256, the root of (i + 1) × 2^8, rounded down and held in a byte.</summary>
    private static readonly byte[] FirstBits = BuildFirstBits();

    private static byte[] BuildFirstBits()
    {
        var table = new byte[192];
        var root = 128;
        for (var i = 64; i < 256; i++)
        {
            while (root < 255 && (root + 1) * (root + 1) <= (i + 1) << 8)
                root++;
            table[i - 64] = (byte)root;
        }
        return table;
    }
}
