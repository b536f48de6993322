namespace Thornmaw.Lockstep;

/// <summary>The inputs of the last ticks, each in the place of the one that came a round before.</summary>
internal sealed class InputRing(int players, int capacity)
{
    private readonly InputSet[] _sets = [.. Enumerable.Range(0, capacity).Select(_ => new InputSet(players))];
    private readonly int[] _ticks = new int[capacity];

    public int Capacity => capacity;

    public bool Has(int tick) => tick > 0 && _ticks[tick % capacity] == tick;

    /// <summary>The inputs of a tick that is held.</summary>
    public InputSet this[int tick] => _sets[tick % capacity];

    /// <summary>The emptied place for a tick.</summary>
    public InputSet Renew(int tick)
    {
        _ticks[tick % capacity] = tick;
        _sets[tick % capacity].Clear();
        return _sets[tick % capacity];
    }
}
