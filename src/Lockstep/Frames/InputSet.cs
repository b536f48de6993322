namespace Thornmaw.Lockstep;

/// <summary>What the host says about an input besides its bytes.</summary>
[Flags]
public enum InputFlags : byte
{
    None = 0,

    /// <summary>May stand in for an input that hasn't arrived yet: a held stick may, a button pressed once may not.</summary>
    Repeatable = 1,
}

/// <summary>The input bytes of all player indices for one tick, kept in one piece of memory.</summary>
public sealed class InputSet(int players)
{
    public const int MaxBytes = 255;

    private readonly byte[] _bytes = new byte[players * MaxBytes];
    private readonly byte[] _lengths = new byte[players];
    private readonly InputFlags[] _flags = new InputFlags[players];

    public int Players => _lengths.Length;

    /// <summary>The player's input bytes; empty when there is no input or no such player.</summary>
    public ReadOnlySpan<byte> this[int player] =>
        (uint)player < (uint)Players ? _bytes.AsSpan(player * MaxBytes, _lengths[player]) : default;

    public InputFlags Flags(int player) => (uint)player < (uint)Players ? _flags[player] : InputFlags.None;

    public void Set(int player, ReadOnlySpan<byte> bytes, InputFlags flags)
    {
        if (bytes.Length > MaxBytes)
            throw new ArgumentException($"An input has {bytes.Length} bytes, {MaxBytes} is the most.", nameof(bytes));
        bytes.CopyTo(_bytes.AsSpan(player * MaxBytes));
        _lengths[player] = (byte)bytes.Length;
        _flags[player] = flags;
    }

    public void Clear()
    {
        Array.Clear(_lengths);
        Array.Clear(_flags);
    }

    public void CopyFrom(InputSet other)
    {
        for (var i = 0; i < Players; i++)
            Set(i, other[i], other.Flags(i));
    }

    /// <summary>Whether both hold the same bytes. The flags don't count, since a tick doesn't read them.</summary>
    public bool Matches(InputSet other)
    {
        for (var i = 0; i < Players; i++)
        {
            if (!this[i].SequenceEqual(other[i]))
                return false;
        }
        return true;
    }
}
