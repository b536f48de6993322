namespace Thornmaw.Lockstep;

/// <summary>
/// The confirmed inputs of a whole match, in pieces that each fit into one datagram and can be read alone. The last
/// piece grows until it is full.
/// </summary>
internal sealed class InputLog(int players)
{
    private const int FullBytes = 700;
    private const int FullTicks = 250;

    private readonly List<Piece> _full = [];
    private readonly byte[] _open = new byte[FullBytes + InputCodec.MaxLength(players)];
    private readonly InputSet _last = new(players);
    private int _openFirst = 1;
    private int _openLength;

    /// <summary>The newest confirmed tick.</summary>
    public int LastTick { get; private set; }

    /// <summary>The total size of all full pieces.</summary>
    public long Bytes { get; private set; }

    /// <summary>The number of the piece that still grows.</summary>
    public int OpenPiece => _full.Count;

    public Piece this[int index] => index < _full.Count
        ? _full[index]
        : new(_openFirst, LastTick - _openFirst + 1, _open.AsMemory(0, _openLength));

    public void Append(InputSet inputs)
    {
        var writer = new WireWriter(_open.AsSpan(_openLength));
        InputCodec.Write(ref writer, _last, inputs);
        _openLength += writer.Length;
        _last.CopyFrom(inputs);
        LastTick++;
        if (_openLength < FullBytes && LastTick - _openFirst + 1 < FullTicks)
            return;
        _full.Add(new(_openFirst, LastTick - _openFirst + 1, _open.AsSpan(0, _openLength).ToArray()));
        Bytes += _openLength;
        _openFirst = LastTick + 1;
        _openLength = 0;
        _last.Clear();
    }

    public readonly record struct Piece(int FirstTick, int Ticks, ReadOnlyMemory<byte> Bytes)
    {
        public int LastTick => FirstTick + Ticks - 1;
    }
}
