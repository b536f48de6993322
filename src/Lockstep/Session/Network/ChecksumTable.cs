namespace Thornmaw.Lockstep;

/// <summary>Compares what the machines of a match computed for the same tick.</summary>
internal sealed class ChecksumTable(int players)
{
    private const int MaxTicks = 16;
    private static readonly long WaitForLast = TimeSpan.TicksPerSecond * 2;

    private readonly SortedList<int, Entry> _open = new(MaxTicks);
    private int _comparedTick;
    private int _errorTick;
    private Entry? _error;

    /// <summary>
    /// The players whose difference has been reported. States that have diverged stay different, and a client that lies
    /// about its checksum could otherwise raise the error again and again.
    /// </summary>
    private readonly bool[] _told = new bool[players];

    public void Add(int tick, int player, ulong checksum, long now, int closedTick)
    {
        if (tick <= _comparedTick || tick > closedTick)
            return;
        if (!_open.TryGetValue(tick, out var entry))
        {
            if (_open.Count == MaxTicks)
                return;
            _open[tick] = entry = new(players, now);
        }
        entry.Set(player, checksum);
    }

    /// <summary>Compares the ticks for which all machines have sent their checksum, or have had long enough to.</summary>
    public void Compare(long now, int machines)
    {
        while (_open.Count > 0 && (_open.Values[0].Count >= machines || now - _open.Values[0].Since > WaitForLast))
        {
            var (tick, entry) = (_open.Keys[0], _open.Values[0]);
            _open.RemoveAt(0);
            _comparedTick = tick;
            if (!entry.IsEqual && MarkApart(entry))
                (_errorTick, _error) = (tick, entry);
        }
    }

    /// <summary>Marks the players who differ from the majority. True when one of them hadn't differed before.</summary>
    private bool MarkApart(Entry entry)
    {
        var (most, hasNews) = (0, false);
        for (var player = 0; player < players; player++)
            most = int.Max(most, entry.CountEqual(player));
        for (var player = 0; player < players; player++)
        {
            // Only a player who agrees with the majority is in the clear; without a majority, nobody knows who is right.
            if (entry.Get(player) == null || entry.CountEqual(player) == most && most * 2 > entry.Count)
                continue;
            hasNews |= !_told[player];
            _told[player] = true;
        }
        return hasNews;
    }

    public void Write(ref WireWriter writer, int seenError)
    {
        writer.Int(_comparedTick);
        if (_error == null || seenError >= _errorTick)
        {
            writer.Int(0);
            return;
        }
        writer.Int(_errorTick);
        writer.Byte(_error.Count);
        for (var player = 0; player < players; player++)
        {
            if (_error.Get(player) is not { } checksum)
                continue;
            writer.Byte(player);
            writer.Long(checksum);
        }
    }

    private sealed class Entry(int players, long since)
    {
        private readonly ulong?[] _checksums = new ulong?[players];

        public long Since => since;
        public int Count { get; private set; }
        public bool IsEqual { get; private set; } = true;

        public ulong? Get(int player) => _checksums[player];

        public int CountEqual(int player)
        {
            var count = 0;
            foreach (var other in _checksums)
                count += other != null && other == _checksums[player] ? 1 : 0;
            return count;
        }

        public void Set(int player, ulong checksum)
        {
            if (_checksums[player] != null)
                return;
            foreach (var other in _checksums)
                IsEqual &= other == null || other == checksum;
            _checksums[player] = checksum;
            Count++;
        }
    }
}
