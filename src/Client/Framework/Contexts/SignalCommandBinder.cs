using Vexil.extensions.injector;
using Vexil.extensions.signal;

namespace Vexil.extensions.context;

/// <summary>Makes signals known to a context.</summary>
public interface ICommandBinder
{
    /// <summary>Makes the signal a singleton of the context.</summary>
    void Bind<TSignal>() where TSignal : BaseSignal;

    void Unbind<TSignal>() where TSignal : BaseSignal;
}

/// <inheritdoc cref="ICommandBinder"/>
public sealed class SignalCommandBinder(IInjectionBinder injectionBinder) : ICommandBinder
{
    private readonly HashSet<Type> _made = [];

    // GetBinding also finds a signal that all contexts share. Bound again, this context would get another instance of it.
    public void Bind<TSignal>() where TSignal : BaseSignal
    {
        if (injectionBinder.GetBinding<TSignal>() is not null)
            return;
        injectionBinder.Bind<TSignal>().ToSingleton();
        _made.Add(typeof(TSignal));
    }

    /// <summary>Does nothing for a signal that was bound elsewhere.</summary>
    public void Unbind<TSignal>() where TSignal : BaseSignal
    {
        if (_made.Remove(typeof(TSignal)))
            injectionBinder.Unbind<TSignal>();
    }
}
