namespace Thornmaw.Engine;

/// <summary>An event without values: button clicks, closing, a timer at its end.</summary>
[Storable]
public class EngineEvent : EngineEventBase, IListenable<Action>
{
    public override IReadOnlyList<Type> ParameterTypes => [];

    public void AddListener(Action listener) => Add(listener);

    public void RemoveListener(Action listener) => Remove(listener);

    public void Invoke()
    {
        foreach (var listener in Begin([]))
            Log.Guard((Action)listener, listener.Target);
    }
}

/// <summary>An event that hands one value to its listeners.</summary>
[Storable]
public class EngineEvent<T> : EngineEventBase, IListenable<Action<T>>
{
    private static readonly Type[] Types = [typeof(T)];

    public override IReadOnlyList<Type> ParameterTypes => Types;

    public void AddListener(Action<T> listener) => Add(listener);

    public void RemoveListener(Action<T> listener) => Remove(listener);

    public void Invoke(T value)
    {
        foreach (var listener in Begin(HasWiredCalls ? [value] : []))
        {
            try
            {
                ((Action<T>)listener)(value);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, listener.Target);
            }
        }
    }
}

/// <summary>An event that hands two values to its listeners.</summary>
[Storable]
public class EngineEvent<T1, T2> : EngineEventBase, IListenable<Action<T1, T2>>
{
    private static readonly Type[] Types = [typeof(T1), typeof(T2)];

    public override IReadOnlyList<Type> ParameterTypes => Types;

    public void AddListener(Action<T1, T2> listener) => Add(listener);

    public void RemoveListener(Action<T1, T2> listener) => Remove(listener);

    public void Invoke(T1 first, T2 second)
    {
        foreach (var listener in Begin(HasWiredCalls ? [first, second] : []))
            Log.Guard(() => ((Action<T1, T2>)listener)(first, second), listener.Target);
    }
}
