namespace Thornmaw.Lockstep;

/// <summary>
/// The confirmed inputs that have arrived and weren't used yet. Pieces come in any order and are read in the right one.
/// </summary>
public sealed class ConfirmedInputs(int players)
{
    /// <summary>How many pieces may be on their way, or waiting to be read, at a time.</summary>
    public const int Window = 64;

    private readonly Piece[] _pieces = [.. Enumerable.Range(0, Window).Select(_ => new Piece())];
    private readonly InputSet _current = new(players);
    private int _reading;
    private int _position;
    private int _nextTick = 1;

    /// <summary>The newest tick up to which nothing is missing.</summary>
    public int LastTick { get; private set; }

    /// <summary>The first piece that hasn't arrived completely.</summary>
    public int MissingPiece { get; private set; }

    /// <summary>Bit i stands for the piece i + 1 places after the missing one, and is set when that one is here.</summary>
    public ulong LaterPieces
    {
        get
        {
            var mask = 0UL;
            for (var i = 0; i < Window - 1; i++)
            {
                if (Holds(MissingPiece + 1 + i) && At(MissingPiece + 1 + i).IsFull)
                    mask |= 1UL << i;
            }
            return mask;
        }
    }

    public void Store(int index, bool isFull, int firstTick, int ticks, ReadOnlySpan<byte> bytes)
    {
        // A piece beyond the window would take the place of one that is still to be read.
        if (index < MissingPiece || index >= _reading + Window)
            return;
        ref var piece = ref _pieces[index % Window];
        if (piece.Index == index && piece.Ticks >= ticks && piece.IsFull == isFull)
            return;
        if (piece.Bytes.Length < bytes.Length)
            piece.Bytes = new byte[bytes.Length * 2];
        bytes.CopyTo(piece.Bytes);
        (piece.Index, piece.IsFull, piece.FirstTick, piece.Ticks, piece.Length) = (index, isFull, firstTick, ticks, bytes.Length);

        while (Holds(MissingPiece))
        {
            var next = At(MissingPiece);
            LastTick = next.FirstTick + next.Ticks - 1;
            if (!next.IsFull)
                break;
            MissingPiece++;
        }
    }

    /// <summary>The inputs of the tick after the last one that was read.</summary>
    public bool TryReadNext(InputSet inputs)
    {
        if (_nextTick > LastTick)
            return false;
        if (_nextTick >= At(_reading).FirstTick + At(_reading).Ticks)
        {
            _reading++;
            _position = 0;
        }
        if (_position == 0)
            _current.Clear();
        var piece = At(_reading);
        var reader = new WireReader(piece.Bytes.AsSpan(_position, piece.Length - _position));
        InputCodec.Read(ref reader, _current);
        if (reader.Failed)
            throw new InvalidDataException($"The confirmed input of tick {_nextTick} can't be read.");
        _position += reader.Position;
        _nextTick++;
        inputs.CopyFrom(_current);
        return true;
    }

    private ref Piece At(int index) => ref _pieces[index % Window];
    private bool Holds(int index) => At(index).Index == index;

    private struct Piece()
    {
        public int Index = -1;
        public bool IsFull;
        public int FirstTick;
        public int Ticks;
        public int Length;
        public byte[] Bytes = [];
    }
}
