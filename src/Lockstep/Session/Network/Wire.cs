using System.Buffers.Binary;

namespace Thornmaw.Lockstep;

/// <summary>Writes numbers into a message in little-endian order.</summary>
internal ref struct WireWriter(Span<byte> buffer)
{
    private readonly Span<byte> _buffer = buffer;

    public int Length { get; private set; }

    public readonly ReadOnlySpan<byte> Written => _buffer[..Length];

    public void Byte(int value) => _buffer[Length++] = (byte)value;

    public void Short(int value) => BinaryPrimitives.WriteInt16LittleEndian(Next(2), (short)value);
    public void Int(int value) => BinaryPrimitives.WriteInt32LittleEndian(Next(4), value);
    public void Long(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Next(8), value);
    public void Bytes(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Next(bytes.Length));

    private Span<byte> Next(int count)
    {
        Length += count;
        return _buffer.Slice(Length - count, count);
    }
}

/// <summary>
/// Reads numbers out of a message that anybody may have sent. Past the end it gives zeros and remembers the failure.
/// </summary>
internal ref struct WireReader(ReadOnlySpan<byte> message)
{
    private readonly ReadOnlySpan<byte> _message = message;
    private int _position;

    public bool Failed { get; private set; }

    public readonly int Position => _position;
    public readonly ReadOnlySpan<byte> Rest => _message[_position..];

    public int Byte() => Next(1) is { IsEmpty: false } bytes ? bytes[0] : 0;
    public int Short() => Next(2) is { IsEmpty: false } bytes ? BinaryPrimitives.ReadInt16LittleEndian(bytes) : 0;
    public int Int() => Next(4) is { IsEmpty: false } bytes ? BinaryPrimitives.ReadInt32LittleEndian(bytes) : 0;
    public ulong Long() => Next(8) is { IsEmpty: false } bytes ? BinaryPrimitives.ReadUInt64LittleEndian(bytes) : 0;

    public ReadOnlySpan<byte> Next(int count)
    {
        if (Failed || count > _message.Length - _position)
        {
            Failed = true;
            return default;
        }
        _position += count;
        return _message.Slice(_position - count, count);
    }

    public void Fail() => Failed = true;
}
