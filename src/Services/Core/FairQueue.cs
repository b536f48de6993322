namespace Thornmaw.Services;

/// <summary>
/// Picks whose turn it is: of all who wait, the one that has cost the least so far. A newcomer starts level with the one
/// that was served last, so being away earns no credit, and nobody has to wait behind all of somebody else's requests.
/// </summary>
internal sealed class FairQueue<T> where T : notnull
{
    private readonly Dictionary<T, double> _costs = [];
    private readonly PriorityQueue<T, (double Cost, long Place)> _waiting = new();
    private double _level;
    private long _places;

    public int Count => _waiting.Count;

    /// <summary>Nobody may stand in the queue twice.</summary>
    public void Add(T waiting)
    {
        var cost = _costs[waiting] = Math.Max(_costs.GetValueOrDefault(waiting), _level);
        _waiting.Enqueue(waiting, (cost, _places++));
    }

    public T Take()
    {
        _waiting.TryDequeue(out var next, out var rank);
        _level = rank.Cost;
        return next!;
    }

    public void Charge(T served, double cost) => _costs[served] += cost;

    public void Forget(T gone) => _costs.Remove(gone);
}
