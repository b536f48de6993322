using Thornmaw.Engine;

namespace ZindleTools.Events;

/// <summary>An event without values.</summary>
public class ZindleEvent : ZindleEventBase, IListenable<Action>
{
    public void AddListener(Action callback) => internalCalls.AddCall(new ZindleInvoker(callback));

    public void RemoveListener(Action callback) => RemoveListener(callback.Target, callback.Method);

    public void Invoke() => Invoke([]);

    public override IReadOnlyList<Type> GetParameterTypes() => [];
}

/// <summary>An event that hands one value to its listeners.</summary>
public class ZindleEvent<T> : ZindleEventBase, IListenable<Action<T>>
{
    private static readonly Type[] parameterTypes = [typeof(T)];

    public ZindleEvent() : this("First Parameter") { }

    /// <summary>Takes the names that an editor shows for the values.</summary>
    public ZindleEvent(string firstName) : base(firstName) { }

    public void AddListener(Action<T> callback) => internalCalls.AddCall(new ZindleInvoker<T>(callback));

    public void RemoveListener(Action<T> callback) => RemoveListener(callback.Target, callback.Method);

    public void Invoke(T first)
    {
        var values = BorrowArguments(1);
        values[0] = first;
        InvokeBorrowed(values);
    }

    public override IReadOnlyList<Type> GetParameterTypes() => parameterTypes;
}

/// <summary>An event that hands two values to its listeners.</summary>
public class ZindleEvent<T, U> : ZindleEventBase, IListenable<Action<T, U>>
{
    private static readonly Type[] parameterTypes = [typeof(T), typeof(U)];

    public ZindleEvent() : this("First Parameter", "Second Parameter") { }

    /// <summary>Takes the names that an editor shows for the values.</summary>
    public ZindleEvent(string firstName, string secondName) : base(firstName, secondName) { }

    public void AddListener(Action<T, U> callback) => internalCalls.AddCall(new ZindleInvoker<T, U>(callback));

    public void RemoveListener(Action<T, U> callback) => RemoveListener(callback.Target, callback.Method);

    public void Invoke(T first, U second)
    {
        var values = BorrowArguments(2);
        values[0] = first;
        values[1] = second;
        InvokeBorrowed(values);
    }

    public override IReadOnlyList<Type> GetParameterTypes() => parameterTypes;
}

/// <summary>An event that hands three values to its listeners.</summary>
public class ZindleEvent<T, U, V> : ZindleEventBase, IListenable<Action<T, U, V>>
{
    private static readonly Type[] parameterTypes = [typeof(T), typeof(U), typeof(V)];

    public ZindleEvent() : this("First Parameter", "Second Parameter", "Third Parameter") { }

    /// <summary>Takes the names that an editor shows for the values.</summary>
    public ZindleEvent(string firstName, string secondName, string thirdName) : base(firstName, secondName, thirdName) { }

    public void AddListener(Action<T, U, V> callback) => internalCalls.AddCall(new ZindleInvoker<T, U, V>(callback));

    public void RemoveListener(Action<T, U, V> callback) => RemoveListener(callback.Target, callback.Method);

    public void Invoke(T first, U second, V third)
    {
        var values = BorrowArguments(3);
        values[0] = first;
        values[1] = second;
        values[2] = third;
        InvokeBorrowed(values);
    }

    public override IReadOnlyList<Type> GetParameterTypes() => parameterTypes;
}

/// <summary>An event that hands four values to its listeners.</summary>
public class ZindleEvent<T, U, V, W> : ZindleEventBase, IListenable<Action<T, U, V, W>>
{
    private static readonly Type[] parameterTypes = [typeof(T), typeof(U), typeof(V), typeof(W)];

    public ZindleEvent() : this("First Parameter", "Second Parameter", "Third Parameter", "Fourth Parameter") { }

    /// <summary>Takes the names that an editor shows for the values.</summary>
    public ZindleEvent(string firstName, string secondName, string thirdName, string fourthName) : base(firstName, secondName, thirdName, fourthName) { }

    public void AddListener(Action<T, U, V, W> callback) => internalCalls.AddCall(new ZindleInvoker<T, U, V, W>(callback));

    public void RemoveListener(Action<T, U, V, W> callback) => RemoveListener(callback.Target, callback.Method);

    public void Invoke(T first, U second, V third, W fourth)
    {
        var values = BorrowArguments(4);
        values[0] = first;
        values[1] = second;
        values[2] = third;
        values[3] = fourth;
        InvokeBorrowed(values);
    }

    public override IReadOnlyList<Type> GetParameterTypes() => parameterTypes;
}
