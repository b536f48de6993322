using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

/// <summary>The reflected 64-bit cyclic checksum (ECMA polynomial), starting at 0 and not inverted at the end.</summary>
public static class Crc64
{
    private const ulong Polynomial = 0xC96C5795D7870F42;
    private const int Stride = 16;

    /// <summary>Entry [256 × k + b] is what byte b does to the checksum when k more bytes follow it.</summary>
    private static readonly ulong[] Tables = BuildTables();

    /// <summary>Sixteen bytes a step; the value is that of one byte at a time.</summary>
    public static ulong Compute(ReadOnlySpan<byte> bytes)
    {
        var crc = 0UL;
        var words = MemoryMarshal.Cast<byte, ulong>(bytes[..(bytes.Length / Stride * Stride)]);
        for (var i = 0; i < words.Length; i += 2)
            crc = Look(crc ^ words[i], 8) ^ Look(words[i + 1], 0);
        foreach (var value in bytes[(words.Length * sizeof(ulong))..])
            crc = Tables[(int)((crc ^ value) & 255)] ^ (crc >> 8);
        return crc;
    }

    /// <summary>What eight bytes do to the checksum when so many follow them. All indices lie within the tables.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong Look(ulong word, int following)
    {
        ref var table = ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(Tables), following * 256);
        return Unsafe.Add(ref table, 7 * 256 + (byte)word) ^ Unsafe.Add(ref table, 6 * 256 + (byte)(word >> 8))
            ^ Unsafe.Add(ref table, 5 * 256 + (byte)(word >> 16)) ^ Unsafe.Add(ref table, 4 * 256 + (byte)(word >> 24))
            ^ Unsafe.Add(ref table, 3 * 256 + (byte)(word >> 32)) ^ Unsafe.Add(ref table, 2 * 256 + (byte)(word >> 40))
            ^ Unsafe.Add(ref table, 256 + (byte)(word >> 48)) ^ Unsafe.Add(ref table, (int)(word >> 56));
    }

    private static ulong[] BuildTables()
    {
        var tables = new ulong[Stride * 256];
        for (var i = 0; i < 256; i++)
        {
            var crc = (ulong)i;
            for (var bit = 0; bit < 8; bit++)
                crc = (crc >> 1) ^ ((crc & 1) != 0 ? Polynomial : 0);
            tables[i] = crc;
        }
        for (var i = 256; i < tables.Length; i++)
            tables[i] = tables[(int)(tables[i - 256] & 255)] ^ (tables[i - 256] >> 8);
        return tables;
    }
}
