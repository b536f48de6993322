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
        var blocks = MemoryMarshal.Cast<byte, ulong>(bytes[..(bytes.Length / Stride * Stride)]);
        for (var i = 0; i < blocks.Length; i += 2)
        {
            var a = crc ^ blocks[i];
            var b = blocks[i + 1];
            crc = Tables[15 * 256 + (int)(a & 255)] ^ Tables[14 * 256 + (int)((a >> 8) & 255)]
                ^ Tables[13 * 256 + (int)((a >> 16) & 255)] ^ Tables[12 * 256 + (int)((a >> 24) & 255)]
                ^ Tables[11 * 256 + (int)((a >> 32) & 255)] ^ Tables[10 * 256 + (int)((a >> 40) & 255)]
                ^ Tables[9 * 256 + (int)((a >> 48) & 255)] ^ Tables[8 * 256 + (int)(a >> 56)]
                ^ Tables[7 * 256 + (int)(b & 255)] ^ Tables[6 * 256 + (int)((b >> 8) & 255)]
                ^ Tables[5 * 256 + (int)((b >> 16) & 255)] ^ Tables[4 * 256 + (int)((b >> 24) & 255)]
                ^ Tables[3 * 256 + (int)((b >> 32) & 255)] ^ Tables[2 * 256 + (int)((b >> 40) & 255)]
                ^ Tables[256 + (int)((b >> 48) & 255)] ^ Tables[(int)(b >> 56)];
        }
        foreach (var value in bytes[(blocks.Length * sizeof(ulong))..])
            crc = Tables[(int)((crc ^ value) & 255)] ^ (crc >> 8);
        return crc;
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
