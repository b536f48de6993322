namespace Thornmaw.Lockstep;

/// <summary>The client's end of the exchange with the session server.</summary>
internal sealed class ServerLink(ICommunicator communicator, int players, bool sendsInput, int inputDelay, SessionSettings settings)
{
    private const int MaxUnconfirmed = 120;
    private const int MaxChecksums = 8;

    /// <summary>By how much one message may seem slower than those before. After a cut, some have been on their way for as long as it lasted.</summary>
    private const long MostLonger = TimeSpan.TicksPerMillisecond * 250;

    private static readonly long Tenth = TimeSpan.TicksPerMillisecond / 10;

    private readonly byte[] _message = new byte[256 + MaxUnconfirmed * InputCodec.MaxLength(1)];
    private readonly InputRing _own = new(1, MaxUnconfirmed + 1);
    private readonly InputSet _nothing = new(1);
    private readonly List<SentChecksum> _checksums = [];
    private readonly List<PlayerChecksum> _results = [];

    private int _firstInput;
    private int _seenError;
    private long _roundTrip = -1;
    private long _jitter;

    public ConfirmedInputs Confirmed { get; } = new(players);

    /// <summary>The first tick has begun.</summary>
    public bool Started { get; private set; }

    /// <summary>How far the local time is behind where it should be, as of the message that came last.</summary>
    public long? TimeError { get; private set; }

    /// <summary>The newest tick that has an own input.</summary>
    public int LastInput { get; private set; }

    /// <summary>An input was added since the last message.</summary>
    public bool HasNewInput { get; private set; }

    public Action<ChecksumError, FrameBase?>? OnChecksumError { get; set; }
    public Action<FrameBase>? OnFrameReleased { get; set; }

    /// <param name="localTime">How far the simulation has come, with the fraction of the running tick.</param>
    /// <param name="hasPaused">The program has stood still since the last call.</param>
    public void Receive(long now, long localTime, bool hasPaused)
    {
        TimeError = null;
        while (communicator.TryReceive(out var message))
        {
            var reader = new WireReader(message);
            var (echo, held, serverTime) = (reader.Int(), reader.Short(), reader.Int());
            if (!ReadChecksums(ref reader))
                continue;
            var piece = reader.Int();
            if (piece >= 0 && !reader.Failed)
            {
                var (isFull, first, ticks) = (reader.Byte() != 0, reader.Int(), reader.Byte());
                if (!reader.Failed)
                    Confirmed.Store(piece, isFull, first, ticks, reader.Rest);
            }
            // Otherwise the server has held the echo for longer than a message can tell.
            if (held < short.MaxValue)
                Measure((int)(now / Tenth) - echo - held, hasPaused);
            if (serverTime < 0 || _roundTrip < 0)
                continue;
            Started = true;
            TimeError = ServerTime(serverTime) - localTime;
        }
    }

    /// <summary>Keeps an input of the local player until it is confirmed.</summary>
    public void AddInput(int tick, ReadOnlySpan<byte> bytes, InputFlags flags)
    {
        if (tick <= LastInput)
            return;
        // Ticks that were jumped over after a hitch stay empty: to repeat an input here would press its buttons twice.
        if (tick - LastInput > MaxUnconfirmed)
            _firstInput = tick;
        for (var missed = int.Max(LastInput + 1, _firstInput); missed < tick; missed++)
            _own.Renew(missed);
        _own.Renew(tick).Set(0, bytes, flags);
        (LastInput, HasNewInput) = (tick, true);
    }

    public InputSet OwnInput(int tick) => tick >= _firstInput && _own.Has(tick) ? _own[tick] : _nothing;

    /// <summary>Sends a checksum until the server has compared it, and keeps the frame in case the machines disagree.</summary>
    public void AddChecksum(int tick, ulong checksum, FrameBase copy)
    {
        _checksums.Add(new(tick, checksum, copy));
        if (_checksums.Count > MaxChecksums)
            Release(0);
    }

    /// <summary>Sends everything that isn't confirmed yet.</summary>
    public void Send(long now)
    {
        var writer = new WireWriter(_message);
        writer.Int((int)(now / Tenth));
        writer.Short((int)long.Min(_roundTrip / TimeSpan.TicksPerMillisecond, short.MaxValue));
        writer.Int(Confirmed.MissingPiece);
        writer.Long(Confirmed.LaterPieces);
        writer.Int(_seenError);
        writer.Byte(_checksums.Count);
        foreach (var checksum in _checksums)
        {
            writer.Int(checksum.Tick);
            writer.Long(checksum.Value);
        }

        _firstInput = int.Max(_firstInput, int.Max(Confirmed.LastTick + 1, LastInput - MaxUnconfirmed + 1));
        writer.Int(_firstInput);
        writer.Byte(int.Max(LastInput - _firstInput + 1, 0));
        var before = _nothing;
        for (var tick = _firstInput; tick <= LastInput; tick++)
        {
            InputCodec.Write(ref writer, before, _own[tick]);
            before = _own[tick];
        }
        communicator.Send(writer.Written);
        HasNewInput = false;
    }

    private bool ReadChecksums(ref WireReader reader)
    {
        var compared = reader.Int();
        var errorTick = reader.Int();
        if (errorTick > 0)
        {
            _results.Clear();
            for (var count = reader.Byte(); count > 0; count--)
                _results.Add(new((byte)reader.Byte(), reader.Long()));
        }
        if (reader.Failed)
            return false;
        if (errorTick > _seenError)
        {
            _seenError = errorTick;
            var own = _checksums.Find(checksum => checksum.Tick == errorTick);
            OnChecksumError?.Invoke(new(errorTick, [.. _results]), own?.Copy);
        }
        while (_checksums.Count > 0 && _checksums[0].Tick <= compared)
            Release(0);
        return true;
    }

    private void Release(int index)
    {
        OnFrameReleased?.Invoke(_checksums[index].Copy);
        _checksums.RemoveAt(index);
    }

    private void Measure(int tenths, bool hasPaused)
    {
        if (tenths < 0)
            return;
        var sample = tenths * Tenth;
        // A message that is so much quicker than the average ends a hold-up, in which those before it were kept on the way.
        if (_roundTrip < 0 || sample < _roundTrip - MostLonger)
        {
            _roundTrip = sample;
            return;
        }
        // How long messages lay here while the program stood still says nothing about the line.
        if (hasPaused)
            return;
        var difference = long.Min(sample - _roundTrip, MostLonger);
        _roundTrip += difference / 16;
        _jitter += ((difference < 0 ? -difference : difference) - _jitter) / 16;
    }

    /// <summary>Where this machine's time should stand for its inputs to reach the server just before they are due.</summary>
    private long ServerTime(int sent)
    {
        var serverNow = sent * settings.TickLength / 256 + _roundTrip / 2;
        var margin = settings.TickLength + _jitter * 2;
        // A spectator's clock runs behind the server's instead, so that confirmed ticks never run out.
        return sendsInput
            ? serverNow + _roundTrip / 2 + margin - inputDelay * settings.TickLength
            : serverNow - _roundTrip / 2 - margin - TimeSpan.TicksPerSecond / 8;
    }

    private sealed record SentChecksum(int Tick, ulong Value, FrameBase Copy);
}
