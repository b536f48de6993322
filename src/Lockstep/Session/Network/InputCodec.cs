namespace Thornmaw.Lockstep;

/// <summary>
/// Writes the inputs of a tick as the changes since the tick before: one byte for a player whose input stays the same.
/// </summary>
internal static class InputCodec
{
    private const int Same = 0;

    // The lowest bit of the first byte. The flags are stored above it, so the byte is never 0 for a changed input.
    private const int Changed = 1;

    /// <summary>The most bytes that one tick can take: when nothing compresses, and every run adds its two lengths.</summary>
    public static int MaxLength(int players) => players * (InputSet.MaxBytes * 2 + 4);

    public static void Write(ref WireWriter writer, InputSet before, InputSet now)
    {
        for (var player = 0; player < now.Players; player++)
        {
            var bytes = now[player];
            var old = before[player];
            if (now.Flags(player) == before.Flags(player) && bytes.SequenceEqual(old))
            {
                writer.Byte(Same);
                continue;
            }
            writer.Byte(Changed | (int)now.Flags(player) << 1);
            writer.Byte(bytes.Length);
            for (var i = 0; i < bytes.Length;)
            {
                var start = i;
                while (i < bytes.Length && bytes[i] == At(old, i))
                    i++;
                writer.Byte(i - start);
                if (i == bytes.Length)
                    break;
                start = i;
                // A single equal byte is written along, because that costs less than starting a new run.
                while (i < bytes.Length && (bytes[i] != At(old, i) || i + 1 < bytes.Length && bytes[i + 1] != At(old, i + 1)))
                    i++;
                writer.Byte(i - start);
                writer.Bytes(bytes[start..i]);
            }
        }
    }

    /// <summary>Turns the inputs of the tick before into those of the next one.</summary>
    public static void Read(ref WireReader reader, InputSet inputs)
    {
        Span<byte> bytes = stackalloc byte[InputSet.MaxBytes];
        for (var player = 0; player < inputs.Players && !reader.Failed; player++)
        {
            var head = reader.Byte();
            if (head == Same)
                continue;
            var length = reader.Byte();
            var old = inputs[player];
            old.CopyTo(bytes);
            bytes[old.Length..].Clear();
            for (var i = 0; i < length && !reader.Failed;)
            {
                i += reader.Byte();
                if (i >= length)
                    break;
                var count = reader.Byte();
                if (count == 0 || i + count > length)
                {
                    reader.Fail();
                    break;
                }
                reader.Next(count).CopyTo(bytes[i..]);
                i += count;
            }
            if (!reader.Failed)
                inputs.Set(player, bytes[..length], (InputFlags)(head >> 1));
        }
    }

    private static byte At(ReadOnlySpan<byte> bytes, int index) => index < bytes.Length ? bytes[index] : (byte)0;
}
