using System.Reflection;
using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Events;

/// <summary>A listener that is ready to be called, whether it came from a file or from code.</summary>
public abstract class ZindleBaseInvoker
{
    private readonly ListenerArguments? _arguments;

    protected ZindleBaseInvoker() { }

    protected ZindleBaseInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
    {
        if (target is null)
            throw new ArgumentNullException(nameof(target), "ZindleInvoker is missing a target");
        if (method is null)
            throw new ArgumentNullException(nameof(method), "ZindleInvoker is missing a function");
        _arguments = new(arguments, dynamicMapping);
    }

    /// <summary>Calls the listener with the values of an event. One whose object is gone does nothing.</summary>
    public abstract void Invoke(object?[] values);

    /// <summary>Whether this listener is that very method of that very object.</summary>
    public abstract bool Have(object? target, MethodInfo method);

    protected static bool AllowInvoke(Delegate? callback) => callback is { Target: not EngineObject { IsDestroyed: true } };

    protected static bool Have(Delegate? callback, object? target, MethodInfo method) =>
        callback is not null && ReferenceEquals(callback.Target, target) && callback.Method == method;

    protected T Argument<T>(object?[] values, int position) =>
        ValueCast.To<T>(_arguments is null ? values[position] : _arguments.Get(values, position), position);
}
