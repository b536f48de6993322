using System.Reflection;
using ZindleTools.API;

namespace ZindleTools.Events;

/// <summary>A listener without arguments.</summary>
public sealed class ZindleInvoker : ZindleBaseInvoker
{
    private event Action? m_Action;

    public ZindleInvoker(Action callback) => AttachAction(callback);

    public ZindleInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
        : base(target, method, arguments, dynamicMapping) => AttachAction(method!.CreateDelegate<Action>(target));

    public override void Invoke(object?[] values)
    {
        if (AllowInvoke(m_Action))
            m_Action!();
    }

    public override bool Have(object? target, MethodInfo method) => Have(m_Action, target, method);

    public void AttachAction(Action callback) => m_Action += callback;

    public void DetachAction(Action callback) => m_Action -= callback;
}

/// <inheritdoc cref="ZindleBaseInvoker"/>
public sealed class ZindleInvoker<T> : ZindleBaseInvoker
{
    private event Action<T>? m_Action;

    public ZindleInvoker(Action<T> callback) => AttachAction(callback);

    public ZindleInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
        : base(target, method, arguments, dynamicMapping) => AttachAction(method!.CreateDelegate<Action<T>>(target));

    public override void Invoke(object?[] values)
    {
        if (AllowInvoke(m_Action))
            m_Action!(Argument<T>(values, 0));
    }

    public override bool Have(object? target, MethodInfo method) => Have(m_Action, target, method);

    public void AttachAction(Action<T> callback) => m_Action += callback;

    public void DetachAction(Action<T> callback) => m_Action -= callback;
}

/// <inheritdoc cref="ZindleBaseInvoker"/>
public sealed class ZindleInvoker<T, U> : ZindleBaseInvoker
{
    private event Action<T, U>? m_Action;

    public ZindleInvoker(Action<T, U> callback) => AttachAction(callback);

    public ZindleInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
        : base(target, method, arguments, dynamicMapping) => AttachAction(method!.CreateDelegate<Action<T, U>>(target));

    public override void Invoke(object?[] values)
    {
        if (AllowInvoke(m_Action))
            m_Action!(Argument<T>(values, 0), Argument<U>(values, 1));
    }

    public override bool Have(object? target, MethodInfo method) => Have(m_Action, target, method);

    public void AttachAction(Action<T, U> callback) => m_Action += callback;

    public void DetachAction(Action<T, U> callback) => m_Action -= callback;
}

/// <inheritdoc cref="ZindleBaseInvoker"/>
public sealed class ZindleInvoker<T, U, V> : ZindleBaseInvoker
{
    private event Action<T, U, V>? m_Action;

    public ZindleInvoker(Action<T, U, V> callback) => AttachAction(callback);

    public ZindleInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
        : base(target, method, arguments, dynamicMapping) => AttachAction(method!.CreateDelegate<Action<T, U, V>>(target));

    public override void Invoke(object?[] values)
    {
        if (AllowInvoke(m_Action))
            m_Action!(Argument<T>(values, 0), Argument<U>(values, 1), Argument<V>(values, 2));
    }

    public override bool Have(object? target, MethodInfo method) => Have(m_Action, target, method);

    public void AttachAction(Action<T, U, V> callback) => m_Action += callback;

    public void DetachAction(Action<T, U, V> callback) => m_Action -= callback;
}

/// <inheritdoc cref="ZindleBaseInvoker"/>
public sealed class ZindleInvoker<T, U, V, W> : ZindleBaseInvoker
{
    private event Action<T, U, V, W>? m_Action;

    public ZindleInvoker(Action<T, U, V, W> callback) => AttachAction(callback);

    public ZindleInvoker(
        object? target, MethodInfo? method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
        : base(target, method, arguments, dynamicMapping) => AttachAction(method!.CreateDelegate<Action<T, U, V, W>>(target));

    public override void Invoke(object?[] values)
    {
        if (AllowInvoke(m_Action))
            m_Action!(Argument<T>(values, 0), Argument<U>(values, 1), Argument<V>(values, 2), Argument<W>(values, 3));
    }

    public override bool Have(object? target, MethodInfo method) => Have(m_Action, target, method);

    public void AttachAction(Action<T, U, V, W> callback) => m_Action += callback;

    public void DetachAction(Action<T, U, V, W> callback) => m_Action -= callback;
}
