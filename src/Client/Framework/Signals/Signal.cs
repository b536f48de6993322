namespace Vexil.extensions.signal;

/// <summary>A signal without arguments.</summary>
public class Signal : BaseSignal<Action>
{
    public void Dispatch()
    {
        foreach (var listener in Persistent)
            listener();
        foreach (var listener in TakeOnce())
            listener();
        EndOnce();
        if (IsHeardByAll)
            Dispatch([]);
    }
}

/// <summary>A signal with one argument.</summary>
public class Signal<T> : BaseSignal<Action<T>>
{
    public void Dispatch(T first)
    {
        foreach (var listener in Persistent)
            listener(first);
        foreach (var listener in TakeOnce())
            listener(first);
        EndOnce();
        if (IsHeardByAll)
            Dispatch([first]);
    }
}

/// <summary>A signal with two arguments.</summary>
public class Signal<T, T2> : BaseSignal<Action<T, T2>>
{
    public void Dispatch(T first, T2 second)
    {
        foreach (var listener in Persistent)
            listener(first, second);
        foreach (var listener in TakeOnce())
            listener(first, second);
        EndOnce();
        if (IsHeardByAll)
            Dispatch([first, second]);
    }
}

/// <summary>A signal with three arguments.</summary>
public class Signal<T, T2, T3> : BaseSignal<Action<T, T2, T3>>
{
    public void Dispatch(T first, T2 second, T3 third)
    {
        foreach (var listener in Persistent)
            listener(first, second, third);
        foreach (var listener in TakeOnce())
            listener(first, second, third);
        EndOnce();
        if (IsHeardByAll)
            Dispatch([first, second, third]);
    }
}

/// <summary>A signal with four arguments.</summary>
public class Signal<T, T2, T3, T4> : BaseSignal<Action<T, T2, T3, T4>>
{
    public void Dispatch(T first, T2 second, T3 third, T4 fourth)
    {
        foreach (var listener in Persistent)
            listener(first, second, third, fourth);
        foreach (var listener in TakeOnce())
            listener(first, second, third, fourth);
        EndOnce();
        if (IsHeardByAll)
            Dispatch([first, second, third, fourth]);
    }
}
