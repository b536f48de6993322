using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Database listeners that are removed together. An exception in one doesn't stop the others.</summary>
public sealed class DatabaseListeners
{
    private readonly List<Action> _removals = [];

    public void OnValue(DatabaseReference node, Action<DataSnapshot> listener) =>
        Add(listener, guarded => node.ValueChanged += guarded, guarded => node.ValueChanged -= guarded);

    public void OnChildAdded(DatabaseReference node, Action<DataSnapshot> listener) =>
        Add(listener, guarded => node.ChildAdded += guarded, guarded => node.ChildAdded -= guarded);

    public void OnChildChanged(DatabaseReference node, Action<DataSnapshot> listener) =>
        Add(listener, guarded => node.ChildChanged += guarded, guarded => node.ChildChanged -= guarded);

    public void OnChildRemoved(DatabaseReference node, Action<DataSnapshot> listener) =>
        Add(listener, guarded => node.ChildRemoved += guarded, guarded => node.ChildRemoved -= guarded);

    public void RemoveAll()
    {
        foreach (var remove in _removals)
            remove();
        _removals.Clear();
    }

    private void Add(Action<DataSnapshot> listener, Action<Action<DataSnapshot>> add, Action<Action<DataSnapshot>> remove)
    {
        Action<DataSnapshot> guarded = snapshot => Log.Guard(() => listener(snapshot));
        add(guarded);
        _removals.Add(() => remove(guarded));
    }
}
