using Thornmaw.Utilities;

namespace Vexil.extensions.context;

/// <summary>Raises events that are identified by a key instead of a class.</summary>
public interface IEventDispatcher
{
    void AddListener(object eventType, Action<object?> callback);

    void RemoveListener(object eventType, Action<object?> callback);

    void Dispatch(object eventType, object? data = null);
}

/// <inheritdoc cref="IEventDispatcher"/>
public sealed class EventDispatcher : IEventDispatcher
{
    private readonly Dictionary<object, BrakkaAction<object?>> _events = [];

    public void AddListener(object eventType, Action<object?> callback)
    {
        if (!_events.TryGetValue(eventType, out var listeners))
            _events[eventType] = listeners = new();
        listeners.AddListener(callback);
    }

    public void RemoveListener(object eventType, Action<object?> callback) =>
        _events.GetValueOrDefault(eventType)?.RemoveListener(callback);

    public void Dispatch(object eventType, object? data = null) => _events.GetValueOrDefault(eventType)?.Invoke(data);
}
