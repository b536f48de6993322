using Thornmaw.Engine;
using Vexil.extensions.context;
using Vexil.extensions.injector;

namespace Vexil.extensions.mediation;

/// <summary>
/// Holds the logic of a view and gets its services by injection. It is added to the view's object by the context, so what
/// it does begins in <see cref="OnRegister"/>: the engine's own created hook runs before anything is injected.
/// </summary>
public abstract class Mediator : Behaviour, IMediator
{
    private bool m_mediatorRegistered;

    /// <summary>The object at the root of the context.</summary>
    [Inject(ContextKeys.CONTEXT_VIEW)]
    public virtual SceneObject contextView { get; set; } = null!;

    void IMediator.PreRegister() => PreRegister();

    void IMediator.Register()
    {
        OnRegister();
        m_mediatorRegistered = true;
    }

    void IMediator.Remove()
    {
        if (!m_mediatorRegistered)
            return;
        m_mediatorRegistered = false;
        OnRemove();
    }

    void IMediator.OnEnabled() => OnEnabled();

    void IMediator.OnDisabled() => OnDisabled();

    protected virtual void PreRegister() { }

    /// <summary>Called when everything has been injected.</summary>
    protected virtual void OnRegister() { }

    /// <summary>Called once, when the view or the mediator is destroyed, whichever comes first.</summary>
    protected virtual void OnRemove() { }

    /// <summary>Called when the view is enabled. It hides the engine's own hook, which would run before the injection.</summary>
    protected new virtual void OnEnabled() { }

    protected new virtual void OnDisabled() { }

    protected virtual void OnDestroyMediator() { }

    protected sealed override void OnDestroyed()
    {
        ((IMediator)this).Remove();
        OnDestroyMediator();
    }
}
