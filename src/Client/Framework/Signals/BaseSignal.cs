using System.Reflection;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Vexil.extensions.signal;

/// <summary>A message between classes. Listeners that are added here work for signals with any parameters.</summary>
public abstract class BaseSignal
{
    private Listeners<Action<BaseSignal, object?[]>> _base;
    private Listeners<Action<BaseSignal, object?[]>> _onceBase;

    /// <summary>Adds a listener that gets the arguments of every dispatch as an array.</summary>
    public void AddListener(Action<BaseSignal, object?[]> callback) => _base.Add(callback);

    public void AddOnce(Action<BaseSignal, object?[]> callback) => _onceBase.Add(callback);

    public void RemoveListener(Action<BaseSignal, object?[]> callback) => _base.Remove(callback);

    public virtual void RemoveAllListeners()
    {
        _base.Clear();
        _onceBase.Clear();
    }

    public void Dispatch(object?[] arguments)
    {
        foreach (var listener in _base.All)
            listener(this, arguments);
        foreach (var listener in _onceBase.Take())
            listener(this, arguments);
        _onceBase.Clear();
    }

    /// <summary>Adds or removes a method with the signal's own parameters.</summary>
    internal abstract void Connect(object target, MethodInfo method, bool toAdd);

    private protected bool IsHeardByAll => _base.All.Length > 0 || _onceBase.All.Length > 0;
}

/// <summary>A signal whose listeners get its arguments as they are.</summary>
public abstract class BaseSignal<TListener> : BaseSignal, IListenable<TListener> where TListener : Delegate
{
    private Listeners<TListener> _listeners;
    private Listeners<TListener> _once;

    /// <summary>Listeners run in the order in which they were added. Adding one again has no effect.</summary>
    public void AddListener(TListener callback) => _listeners.Add(callback);

    /// <summary>Adds a listener for the next dispatch only.</summary>
    public void AddOnce(TListener callback) => _once.Add(callback);

    public void RemoveListener(TListener callback) => _listeners.Remove(callback);

    public override void RemoveAllListeners()
    {
        _listeners.Clear();
        _once.Clear();
        base.RemoveAllListeners();
    }

    internal override void Connect(object target, MethodInfo method, bool toAdd)
    {
        var callback = method.CreateDelegate<TListener>(target);
        if (toAdd)
            AddListener(callback);
        else
            RemoveListener(callback);
    }

    // These are snapshots: listeners may be added and removed while a dispatch goes through them.
    private protected ReadOnlySpan<TListener> Persistent => _listeners.All;

    private protected ReadOnlySpan<TListener> TakeOnce() => _once.Take();

    private protected void EndOnce() => _once.Clear();
}
