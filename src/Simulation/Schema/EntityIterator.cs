namespace Thornmaw.Simulation;

/// <summary>Walks the active records of one kind in slot order, including those created meanwhile in a later slot.</summary>
public unsafe struct EntityIterator<T> where T : unmanaged, IEntityRecord<T>
{
    private readonly T* _slots;
    private int _index;

    internal EntityIterator(T* slots)
    {
        _slots = slots;
        _index = -1;
    }

    public T* Current { get; private set; }

    public bool Next()
    {
        while (++_index < T.Slots)
        {
            if (!((Entity*)(_slots + _index))->_active)
                continue;
            Current = _slots + _index;
            return true;
        }
        Current = null;
        return false;
    }
}

/// <summary>Walks the headers of the active entities of all kinds.</summary>
public unsafe struct EntityHeaderIterator
{
    private readonly byte* _memory;
    private readonly EntityKind[] _kinds;
    private int _kind;
    private int _index;

    internal EntityHeaderIterator(byte* memory, EntityKind[] kinds)
    {
        _memory = memory;
        _kinds = kinds;
        _index = -1;
    }

    public Entity* Current { get; private set; }

    public bool Next()
    {
        while (_kind < _kinds.Length)
        {
            var kind = _kinds[_kind];
            while (++_index < kind.Slots)
            {
                Current = (Entity*)(_memory + kind.Offset + _index * kind.RecordSize);
                if (Current->_active)
                    return true;
            }
            _kind++;
            _index = -1;
        }
        Current = null;
        return false;
    }
}
