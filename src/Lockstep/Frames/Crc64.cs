using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using System.Runtime.Intrinsics.X86;

namespace Thornmaw.Lockstep;

/// <summary>The reflected 64-bit cyclic checksum (ECMA polynomial), starting at 0 and not inverted at the end.</summary>
public static class Crc64
{
    private const ulong Polynomial = 0xC96C5795D7870F42;
    private const int Stride = 8;
    private const int FoldedBytes = 16;

    /// <summary>Entry [256 × k + b] is what byte b does to the checksum when k more bytes follow it.</summary>
    private static readonly ulong[] Tables = BuildTables();

    private static readonly Vector128<ulong> OneBlock = FoldingBy(FoldedBytes);
    private static readonly Vector128<ulong> FourBlocks = FoldingBy(FoldedBytes * 4);

    /// <summary>Processes many bytes per step, with the same result as byte by byte.</summary>
    public static ulong Compute(ReadOnlySpan<byte> bytes)
    {
        if (!Pclmulqdq.IsSupported || bytes.Length < FoldedBytes * 4)
            return Look(bytes, 0);

        // Each block of 16 bytes stands for everything before it: a step moves it forward by a multiplication and XORs
        // the next one into it. Four such chains run side by side, or the processor would wait for each product.
        var blocks = MemoryMarshal.Cast<byte, Vector128<ulong>>(bytes);
        var (a, b, c, d) = (blocks[0], blocks[1], blocks[2], blocks[3]);
        var next = 4;
        for (; next + 4 <= blocks.Length; next += 4)
        {
            a = Fold(a, FourBlocks) ^ blocks[next];
            b = Fold(b, FourBlocks) ^ blocks[next + 1];
            c = Fold(c, FourBlocks) ^ blocks[next + 2];
            d = Fold(d, FourBlocks) ^ blocks[next + 3];
        }
        var folded = Fold(Fold(Fold(a, OneBlock) ^ b, OneBlock) ^ c, OneBlock) ^ d;
        var crc = Look(MemoryMarshal.AsBytes(new ReadOnlySpan<Vector128<ulong>>(in folded)), 0);
        return Look(bytes[(next * FoldedBytes)..], crc);
    }

    private static Vector128<ulong> Fold(Vector128<ulong> value, Vector128<ulong> distance) =>
        Pclmulqdq.CarrylessMultiply(value, distance, 0x00) ^ Pclmulqdq.CarrylessMultiply(value, distance, 0x11);

    /// <summary>
    /// The factors that move the two halves of a block forward by so many bytes. The powers are one less than expected,
    /// because the product of two reflected numbers comes out one bit off.
    /// </summary>
    private static Vector128<ulong> FoldingBy(int bytes) =>
        Vector128.Create(PowerOfX(bytes * 8 + 63), PowerOfX(bytes * 8 - 1));

    private static ulong Look(ReadOnlySpan<byte> bytes, ulong crc)
    {
        var words = MemoryMarshal.Cast<byte, ulong>(bytes);
        foreach (var word in words)
        {
            var mixed = crc ^ word;
            crc = Tables[7 * 256 + (byte)mixed] ^ Tables[6 * 256 + (byte)(mixed >> 8)]
                ^ Tables[5 * 256 + (byte)(mixed >> 16)] ^ Tables[4 * 256 + (byte)(mixed >> 24)]
                ^ Tables[3 * 256 + (byte)(mixed >> 32)] ^ Tables[2 * 256 + (byte)(mixed >> 40)]
                ^ Tables[256 + (byte)(mixed >> 48)] ^ Tables[(int)(mixed >> 56)];
        }
        foreach (var value in bytes[(words.Length * Stride)..])
            crc = Tables[(byte)(crc ^ value)] ^ (crc >> 8);
        return crc;
    }

    private static ulong[] BuildTables()
    {
        var tables = new ulong[Stride * 256];
        for (var i = 0; i < 256; i++)
        {
            var crc = (ulong)i;
            for (var bit = 0; bit < 8; bit++)
                crc = TimesX(crc);
            tables[i] = crc;
        }
        for (var i = 256; i < tables.Length; i++)
            tables[i] = tables[(byte)tables[i - 256]] ^ (tables[i - 256] >> 8);
        return tables;
    }

    private static ulong PowerOfX(int exponent)
    {
        var power = 1UL << 63;
        for (var i = 0; i < exponent; i++)
            power = TimesX(power);
        return power;
    }

    private static ulong TimesX(ulong value) => (value >> 1) ^ ((value & 1) != 0 ? Polynomial : 0);
}
