namespace Thornmaw.Lockstep;

/// <summary>The bodies of a scene by their slots, contiguous in memory because every query walks through them all.</summary>
internal sealed unsafe class BodyList<TEntity>(int capacity) where TEntity : unmanaged
{
    private readonly Entry[] _entries = new Entry[capacity];
    private int _count;

    public ReadOnlySpan<Entry> All => _entries.AsSpan(0, _count);

    /// <summary>Replaces the body that was in the same slot, if there was one.</summary>
    public void Add(in Entry added)
    {
        var place = _count;
        while (place > 0 && _entries[place - 1].Slot >= added.Slot)
            place--;
        if (place == _count || _entries[place].Slot != added.Slot)
        {
            Array.Copy(_entries, place, _entries, place + 1, _count - place);
            _count++;
        }
        _entries[place] = added;
    }

    public void Remove(int slot)
    {
        for (var i = 0; i < _count; i++)
        {
            if (_entries[i].Slot != slot)
                continue;
            Array.Copy(_entries, i + 1, _entries, i, _count - i - 1);
            _count--;
            return;
        }
    }

    public void Clear() => _count = 0;

    public readonly struct Entry(int slot, TEntity entity, Transform2D* transform, DynamicBody* body)
    {
        public readonly Transform2D* Transform = transform;
        public readonly DynamicBody* Body = body;
        public readonly int Slot = slot;
        public readonly TEntity Entity = entity;
    }
}
