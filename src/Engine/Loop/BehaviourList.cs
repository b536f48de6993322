namespace Thornmaw.Engine;

/// <summary>Behaviours in the order in which they were enabled; they may come and go while the list runs.</summary>
internal sealed class BehaviourList(bool late)
{
    private readonly List<Behaviour?> _items = [];
    private int _gaps;

    public void Add(Behaviour behaviour)
    {
        Index(behaviour) = _items.Count;
        _items.Add(behaviour);
    }

    public void Remove(Behaviour behaviour)
    {
        ref var index = ref Index(behaviour);
        if (index < 0)
            return;
        _items[index] = null;
        index = -1;
        _gaps++;
    }

    /// <summary>Runs those present at the start; newcomers wait for the next frame.</summary>
    public void Run()
    {
        var count = _items.Count;
        if (late)
            for (var i = 0; i < count; i++)
                _items[i]?.RunLateFrame();
        else
            for (var i = 0; i < count; i++)
                _items[i]?.RunFrame();
        if (_gaps > 32 && _gaps > _items.Count / 4)
            CloseGaps();
    }

    public void Clear()
    {
        _items.Clear();
        _gaps = 0;
    }

    private void CloseGaps()
    {
        _items.RemoveAll(static item => item is null);
        for (var i = 0; i < _items.Count; i++)
            Index(_items[i]!) = i;
        _gaps = 0;
    }

    private ref int Index(Behaviour behaviour)
    {
        if (late)
            return ref behaviour.LateFrameIndex;
        return ref behaviour.FrameIndex;
    }
}
