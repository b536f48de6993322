using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>
/// Calls the listeners set in files, then those added by code, in the order of adding. A listener that throws is logged
/// and the others still run; one added or removed meanwhile counts from the next call on.
/// </summary>
[Storable]
public abstract class EngineEventBase : IWiredEvent, IStorageCallbacks
{
    [Stored] private List<WiredCall> _wiredCalls = [];
    private WiredMethod?[]? _methods;
    private Delegate[] _listeners = [];

    public abstract IReadOnlyList<Type> ParameterTypes { get; }

    protected bool HasWiredCalls => _wiredCalls.Count > 0;

    public void AddWiredCall(WiredCall call, MethodInfo method)
    {
        _wiredCalls.Add(call);
        _methods = null;
    }

    /// <summary>Removes what code has added; listeners from files stay.</summary>
    public void RemoveAllListeners() => _listeners = [];

    void IStorageCallbacks.OnBeforeSerialize() { }

    void IStorageCallbacks.OnAfterDeserialize() => _methods = null;

    private protected void Add(Delegate listener) => _listeners = [.. _listeners, listener];

    private protected void Remove(Delegate listener) =>
        _listeners = Array.FindAll(_listeners, added => !added.Equals(listener));

    /// <summary>Runs the listeners from files and returns the others.</summary>
    private protected Delegate[] Begin(ReadOnlySpan<object?> values)
    {
        if (Filling.IsActive)
            return [];
        if (_wiredCalls.Count == 0)
            return _listeners;
        var listeners = _listeners;
        _methods ??= [.. _wiredCalls.Select(call => WiredMethod.Bind(call, ParameterTypes))];
        foreach (var method in _methods)
            method?.Call(values);
        return listeners;
    }
}
