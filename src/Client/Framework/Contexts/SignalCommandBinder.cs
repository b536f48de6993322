using Vexil.extensions.injector;
using Vexil.extensions.signal;

namespace Vexil.extensions.context;

/// <summary>Makes signals known to a context.</summary>
public interface ICommandBinder
{
    /// <summary>From now on everybody in the context who asks for the signal gets the same one.</summary>
    void Bind<TSignal>() where TSignal : BaseSignal;

    void Unbind<TSignal>() where TSignal : BaseSignal;
}

/// <inheritdoc cref="ICommandBinder"/>
public sealed class SignalCommandBinder(IInjectionBinder injectionBinder) : ICommandBinder
{
    private readonly HashSet<Type> _made = [];

    // A signal that all contexts share is found too, and must not get a second one beside it.
    public void Bind<TSignal>() where TSignal : BaseSignal
    {
        if (injectionBinder.GetBinding<TSignal>() is not null)
            return;
        injectionBinder.Bind<TSignal>().ToSingleton();
        _made.Add(typeof(TSignal));
    }

    /// <summary>A signal that was bound by others stays.</summary>
    public void Unbind<TSignal>() where TSignal : BaseSignal
    {
        if (_made.Remove(typeof(TSignal)))
            injectionBinder.Unbind<TSignal>();
    }
}
