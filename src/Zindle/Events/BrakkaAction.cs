using Thornmaw.Engine;

namespace Thornmaw.Utilities;

/// <summary>
/// An event that code raises and hears. Listeners run in the order of adding, each once however often it was added; those
/// added with <see cref="AddOnce"/> run after the others and are then forgotten.
/// </summary>
public sealed class BrakkaAction : IBrakkaActionEvent, IListenable<Action>
{
    private Listeners<Action> _action;
    private Listeners<Action> _onceAction;

    public void AddListener(Action? callback) => AddUnique(callback);

    public void AddUnique(Action? callback) => _action.Add(callback);

    public void AddOnce(Action? callback) => AddOnceUnique(callback);

    public void AddOnceUnique(Action? callback) => _onceAction.Add(callback);

    public void RemoveListener(Action? callback)
    {
        _action.Remove(callback);
        _onceAction.Remove(callback);
    }

    public void Invoke()
    {
        foreach (var listener in _action.All)
            listener();
        var once = _onceAction.Take();
        try
        {
            foreach (var listener in once)
                listener();
        }
        catch
        {
            _onceAction.PutBack(once);
            throw;
        }
        _onceAction.Clear();
    }
}

/// <inheritdoc cref="BrakkaAction"/>
public sealed class BrakkaAction<T> : IListenable<Action<T>>
{
    private Listeners<Action<T>> _action;
    private Listeners<Action<T>> _onceAction;

    /// <summary>Whether raising the event would call anybody.</summary>
    public bool HasListeners => !_action.All.IsEmpty || !_onceAction.All.IsEmpty;

    public void AddListener(Action<T>? callback) => AddUnique(callback);

    public void AddUnique(Action<T>? callback) => _action.Add(callback);

    public void AddOnce(Action<T>? callback) => AddOnceUnique(callback);

    public void AddOnceUnique(Action<T>? callback) => _onceAction.Add(callback);

    public void RemoveListener(Action<T>? callback)
    {
        _action.Remove(callback);
        _onceAction.Remove(callback);
    }

    public void Invoke(T argument)
    {
        foreach (var listener in _action.All)
            listener(argument);
        var once = _onceAction.Take();
        try
        {
            foreach (var listener in once)
                listener(argument);
        }
        catch
        {
            _onceAction.PutBack(once);
            throw;
        }
        _onceAction.Clear();
    }
}

/// <inheritdoc cref="BrakkaAction"/>
public sealed class BrakkaAction<T, T2> : IListenable<Action<T, T2>>
{
    private Listeners<Action<T, T2>> _action;
    private Listeners<Action<T, T2>> _onceAction;

    public void AddListener(Action<T, T2>? callback) => AddUnique(callback);

    public void AddUnique(Action<T, T2>? callback) => _action.Add(callback);

    public void AddOnce(Action<T, T2>? callback) => AddOnceUnique(callback);

    public void AddOnceUnique(Action<T, T2>? callback) => _onceAction.Add(callback);

    public void RemoveListener(Action<T, T2>? callback)
    {
        _action.Remove(callback);
        _onceAction.Remove(callback);
    }

    public void Invoke(T first, T2 second)
    {
        foreach (var listener in _action.All)
            listener(first, second);
        var once = _onceAction.Take();
        try
        {
            foreach (var listener in once)
                listener(first, second);
        }
        catch
        {
            _onceAction.PutBack(once);
            throw;
        }
        _onceAction.Clear();
    }
}

/// <inheritdoc cref="BrakkaAction"/>
public sealed class BrakkaAction<T, T2, T3> : IListenable<Action<T, T2, T3>>
{
    private Listeners<Action<T, T2, T3>> _action;
    private Listeners<Action<T, T2, T3>> _onceAction;

    public void AddListener(Action<T, T2, T3>? callback) => AddUnique(callback);

    public void AddUnique(Action<T, T2, T3>? callback) => _action.Add(callback);

    public void AddOnce(Action<T, T2, T3>? callback) => AddOnceUnique(callback);

    public void AddOnceUnique(Action<T, T2, T3>? callback) => _onceAction.Add(callback);

    public void RemoveListener(Action<T, T2, T3>? callback)
    {
        _action.Remove(callback);
        _onceAction.Remove(callback);
    }

    public void Invoke(T first, T2 second, T3 third)
    {
        foreach (var listener in _action.All)
            listener(first, second, third);
        var once = _onceAction.Take();
        try
        {
            foreach (var listener in once)
                listener(first, second, third);
        }
        catch
        {
            _onceAction.PutBack(once);
            throw;
        }
        _onceAction.Clear();
    }
}
