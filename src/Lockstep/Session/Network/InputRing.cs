namespace Thornmaw.Lockstep;

/// <summary>A ring buffer with the inputs of the last ticks.</summary>
internal sealed class InputRing(int players, int capacity)
{
    private readonly InputSet[] _sets = [.. Enumerable.Range(0, capacity).Select(_ => new InputSet(players))];
    private readonly int[] _ticks = new int[capacity];

    public int Capacity => capacity;

    public bool Has(int tick) => tick > 0 && _ticks[tick % capacity] == tick;

    /// <summary>The inputs of a tick for which <see cref="Has"/> is true.</summary>
    public InputSet this[int tick] => _sets[tick % capacity];

    /// <summary>Gives a tick its place in the ring, and clears what was there.</summary>
    public InputSet Renew(int tick)
    {
        _ticks[tick % capacity] = tick;
        _sets[tick % capacity].Clear();
        return _sets[tick % capacity];
    }
}
