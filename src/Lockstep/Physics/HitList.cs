namespace Thornmaw.Lockstep;

[Flags]
public enum QueryOptions
{
    None = 0,
    SkipStatics = 1,
    SkipDynamics = 2,
}

/// <summary>What a query met: an entity, or a part of the map and no entity.</summary>
public readonly struct Hit<TEntity>(TEntity entity, StaticCollider? collider, FPVector2 point, long distance, int order)
{
    public readonly TEntity Entity = entity;
    public readonly StaticCollider? Collider = collider;

    /// <summary>Where a cast entered, or the nearest point to the middle of an overlap query.</summary>
    public readonly FPVector2 Point = point;

    internal readonly long Distance = distance;
    internal readonly int Order = order;

    internal bool IsBefore(in Hit<TEntity> other) =>
        Distance < other.Distance || Distance == other.Distance && Order < other.Order;
}

/// <summary>
/// What a query met, nearest first, then in the order of the slots. Lists come from a pool: dispose of them with
/// <c>using</c>.
/// </summary>
public sealed class HitList<TEntity> : IDisposable
{
    private readonly Stack<HitList<TEntity>> _pool;
    private Hit<TEntity>[] _hits = new Hit<TEntity>[16];
    private bool _rented;

    internal HitList(Stack<HitList<TEntity>> pool) => _pool = pool;

    public int Count { get; private set; }

    public ref readonly Hit<TEntity> this[int index] => ref _hits.AsSpan(0, Count)[index];

    public ReadOnlySpan<Hit<TEntity>>.Enumerator GetEnumerator() => new ReadOnlySpan<Hit<TEntity>>(_hits, 0, Count).GetEnumerator();

    public void Dispose()
    {
        if (!_rented)
            return;
        _rented = false;
        _pool.Push(this);
    }

    internal HitList<TEntity> Rented()
    {
        _rented = true;
        Count = 0;
        return this;
    }

    internal void Add(in Hit<TEntity> hit)
    {
        if (Count == _hits.Length)
            Array.Resize(ref _hits, Count * 2);
        // Hits are few, so each one is put in its place at once.
        var place = Count++;
        while (place > 0 && hit.IsBefore(_hits[place - 1]))
        {
            _hits[place] = _hits[place - 1];
            place--;
        }
        _hits[place] = hit;
    }
}
