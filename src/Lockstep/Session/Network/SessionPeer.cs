namespace Thornmaw.Lockstep;

/// <summary>What the server knows of one machine in the session.</summary>
/// <param name="before">The last machine in this seat, or the last spectator, whose rate limits carry over to this one.</param>
internal sealed class SessionPeer(int player, InputLog log, SessionPeer? before)
{
    /// <summary>
    /// How much may be sent again to one machine. A connection that loses a tenth of its packets needs far less; a
    /// client that rejoins in a new process needs the whole match besides, and some of it twice.
    /// </summary>
    private const int RepeatedBytesPerSecond = 32 * 1024;

    private const int RepeatedBytesAtOnce = 256 * 1024;

    /// <summary>How long one machine may keep the others waiting. Honest ones do so for a moment now and then.</summary>
    private const long DelayPerSecond = TimeSpan.TicksPerMillisecond * 20;

    private const long DelayAtOnce = TimeSpan.TicksPerSecond;

    /// <summary>Inputs for ticks farther ahead than this aren't kept.</summary>
    private const int MaxAhead = 120;

    private const int RecentTicks = 15;

    /// <summary>The longest time between two messages to a machine whose line is full.</summary>
    private const long LongestPause = TimeSpan.TicksPerMillisecond * 100;

    /// <summary>How much longer a round trip takes on average when the line is too narrow for all messages.</summary>
    private const long NarrowQueueing = TimeSpan.TicksPerMillisecond * 68;

    /// <summary>The most that one round trip counts for. The first one after a cut lasts as long as the cut, however wide the line is.</summary>
    private const long MostQueueing = TimeSpan.TicksPerMillisecond * 500;

    private readonly InputSet _reading = new(1);
    private readonly long[] _sentAt = new long[ConfirmedInputs.Window];
    private readonly LeakyBucket _repeated = before?._repeated ?? new(RepeatedBytesPerSecond);
    private readonly LeakyBucket _delays = before?._delays ?? new(DelayPerSecond);
    private int _firstInput;
    private ulong _laterPieces;
    private long _roundTrip;
    private long _quickestRoundTrip = long.MaxValue;
    private long _queueing;
    private bool _isNarrow;
    private long _toldAt = long.MinValue / 2;
    private long _heardAt;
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
        _heardAt = now;
        // A message that was overtaken by a newer one says nothing new about the delay, but its inputs may still be news.
        if (echo - _echo > 0 || _echoAt == 0)
            (_echo, _echoAt, _roundTrip) = (echo, now, int.Max(roundTrip, 0) * TimeSpan.TicksPerMillisecond);
        // It is 0 until the machine has measured it, and again on a line that is quicker than a millisecond.
        if (_roundTrip > 0)
            _quickestRoundTrip = long.Min(_quickestRoundTrip, _roundTrip);
        // Averaged over some seconds, since a line that is only held up for a moment isn't too narrow.
        _queueing += (long.Clamp(_roundTrip - _quickestRoundTrip, 0, MostQueueing) - _queueing) / 512;
        if (missing > MissingPiece)
        {
            // The places of the pieces that have arrived now belong to new ones, which were never sent.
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

    /// <summary>Whether an input for the tick is likely to be on its way, from somebody who doesn't always keep the others waiting.</summary>
    public bool IsExpected(int tick, long now, long silentAfter) =>
        player >= 0 && tick > NewestInput && tick >= _firstInput && now - LastNewInput < silentAfter && _delays.Level(now) < DelayAtOnce;

    /// <summary>Counts the time for which everybody has waited for this machine.</summary>
    public void NoteDelay(long time, long now) => _delays.Add(time, now);

    /// <summary>
    /// Whether to send anything now. When the round trip stays longer, messages queue up on a line that is too narrow for them.
    /// Fewer then arrive sooner, since each repeats what the one before has said.
    /// </summary>
    public bool IsDue(long now)
    {
        // It counts as narrow until next to nothing queues up. At full pace, it would be full again within a second or two.
        _isNarrow = _queueing > (_isNarrow ? NarrowQueueing / 2 : NarrowQueueing);
        if (_isNarrow && now - _toldAt < long.Min((_roundTrip - _quickestRoundTrip) / 2, LongestPause))
            return false;
        _toldAt = now;
        return true;
    }

    /// <summary>Whether to send a piece now. A recent one is resent until it arrives, so that no loss delays it.</summary>
    public bool Wants(int piece, long now)
    {
        var place = piece - MissingPiece - 1;
        if (place >= 0 && (_laterPieces >> place & 1) != 0)
            return false;
        ref var sentAt = ref _sentAt[piece % ConfirmedInputs.Window];
        if (piece < log.OpenPiece - 1 || log[piece].LastTick <= log.LastTick - RecentTicks)
        {
            var isWaiting = sentAt != 0 && now - sentAt < _roundTrip * 5 / 4 + TimeSpan.TicksPerMillisecond * 20;
            // A machine that is cut off doesn't receive the piece, however often it is sent.
            var isAway = now - _heardAt > TimeSpan.TicksPerSecond;
            if (isWaiting || isAway || _repeated.Level(now) > log.Bytes * 2 + RepeatedBytesAtOnce)
                return false;
            _repeated.Add(log[piece].Bytes.Length, now);
        }
        sentAt = now;
        return true;
    }

    /// <summary>Echoes the machine's timestamp and how long it lay here, so that the machine can time the round trip.</summary>
    public void WriteEcho(ref WireWriter writer, long now)
    {
        writer.Int(_echo);
        writer.Short((int)long.Min((now - _echoAt) / (TimeSpan.TicksPerMillisecond / 10), short.MaxValue));
    }
}
