namespace Thornmaw.Lockstep;

/// <summary>What the server knows of one machine in the session.</summary>
internal sealed class SessionPeer(int player)
{
    /// <summary>Inputs for ticks farther ahead than this aren't kept.</summary>
    private const int MaxAhead = 120;

    private readonly InputSet _reading = new(1);
    private readonly long[] _sentAt = new long[ConfirmedInputs.Window];
    private int _firstInput;
    private ulong _laterPieces;
    private long _roundTrip;
    private int _echo;
    private long _echoAt;

    /// <summary>The index of the player; -1 for somebody who only watches.</summary>
    public int Player => player;

    /// <summary>The inputs that have come for ticks not closed yet.</summary>
    public InputRing Inputs { get; } = new(1, MaxAhead + 1);

    public long LastNewInput { get; private set; } = long.MinValue / 2;
    public int NewestInput { get; private set; }
    public int MissingPiece { get; private set; }
    public int SeenError { get; private set; }

    public void Receive(ReadOnlySpan<byte> message, long now, int closedTick, ChecksumTable checksums)
    {
        var reader = new WireReader(message);
        var echo = reader.Int();
        var roundTrip = reader.Short();
        var missing = reader.Int();
        var later = reader.Long();
        var seenError = reader.Int();
        if (reader.Failed)
            return;
        // An older message that was overtaken has nothing to say about the way, but its inputs may still be news.
        if (echo - _echo > 0 || _echoAt == 0)
            (_echo, _echoAt, _roundTrip) = (echo, now, roundTrip * TimeSpan.TicksPerMillisecond);
        if (missing > MissingPiece)
        {
            // Their places are taken by new pieces, which were never sent.
            for (var i = int.Max(MissingPiece, missing - _sentAt.Length); i < missing; i++)
                _sentAt[i % _sentAt.Length] = 0;
            (MissingPiece, _laterPieces) = (missing, later);
        }
        else if (missing == MissingPiece)
            _laterPieces |= later;
        SeenError = seenError > SeenError ? seenError : SeenError;

        for (var count = reader.Byte(); count > 0 && !reader.Failed; count--)
        {
            var (tick, checksum) = (reader.Int(), reader.Long());
            if (!reader.Failed && player >= 0)
                checksums.Add(tick, player, checksum, now, closedTick);
        }

        var first = reader.Int();
        var inputs = reader.Byte();
        _reading.Clear();
        for (var tick = first; tick < first + inputs; tick++)
        {
            InputCodec.Read(ref reader, _reading);
            if (reader.Failed)
                return;
            if (tick <= NewestInput)
                continue;
            NewestInput = tick;
            LastNewInput = now;
            _firstInput = first;
            if (tick > closedTick && tick <= closedTick + MaxAhead)
                Inputs.Renew(tick).CopyFrom(_reading);
        }
    }

    /// <summary>Whether an input for the tick is likely to be on its way.</summary>
    public bool IsExpected(int tick, long now, long silentAfter) =>
        player >= 0 && tick > NewestInput && tick >= _firstInput && now - LastNewInput < silentAfter;

    /// <summary>Whether to send a piece of the log now. What is recent goes out each time, so that no loss delays it.</summary>
    public bool Wants(int piece, bool isRecent, long now)
    {
        var place = piece - MissingPiece - 1;
        if (place >= 0 && (_laterPieces >> place & 1) != 0)
            return false;
        ref var sentAt = ref _sentAt[piece % ConfirmedInputs.Window];
        if (!isRecent && sentAt != 0 && now - sentAt < _roundTrip * 5 / 4 + TimeSpan.TicksPerMillisecond * 20)
            return false;
        sentAt = now;
        return true;
    }

    /// <summary>Gives the machine its own time again and says how long it lay here, in tenths of a millisecond.</summary>
    public void WriteEcho(ref WireWriter writer, long now)
    {
        writer.Int(_echo);
        writer.Short((int)long.Min((now - _echoAt) / (TimeSpan.TicksPerMillisecond / 10), short.MaxValue));
    }
}
