using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Vexil.extensions.context;

/// <summary>
/// Holds the binders of a context. All later contexts use the first one's cross-context binder, so a service that is bound with
/// <c>CrossContext()</c> reaches every scene.
/// </summary>
public abstract class Context : IContext
{
    private readonly List<IView> viewCache = [];

    static Context() => GameLoop.WasReset += static () => firstContext = null;

    /// <summary>Binds what every context offers.</summary>
    /// <exception cref="ContextException">There is no living context view.</exception>
    protected Context(Behaviour? contextView, ContextStartupFlags flags)
    {
        ContextView = contextView.OrNothing()?.SceneObject ?? throw new ContextException(ContextExceptionType.NO_CONTEXT_VIEW,
            "A context needs a context view, and that must be a behaviour of the engine.");
        autoStartup = !flags.HasFlag(ContextStartupFlags.MANUAL_LAUNCH);
        if (firstContext?.GetContextView().IsAlive() != true)
            firstContext = this;
        else
            firstContext.AddContext(this);
        BindCoreComponents();
    }

    /// <summary>The context that was created before all others, and shares its cross-context binder with them.</summary>
    public static IContext? firstContext { get; private set; }

    public SceneObject ContextView { get; }

    /// <summary>Whether the context was created without <see cref="ContextStartupFlags.MANUAL_LAUNCH"/>.</summary>
    public bool autoStartup { get; }

    public ICrossContextInjectionBinder InjectionBinder { get; } = new CrossContextInjectionBinder();

    public ICommandBinder CommandBinder { get; private set; } = null!;

    public IMediationBinder? MediationBinder { get; private set; }

    public IEventDispatcher Dispatcher { get; private set; } = null!;

    public SceneObject? GetContextView() => ContextView;

    public abstract Promise Start();

    public abstract Promise Launch();

    public void AddContext(IContext context) => ((Context)context).InjectionBinder.CrossContextBinder = InjectionBinder.CrossContextBinder;

    public void RemoveContext(IContext context)
    {
        if (context != this)
            ((Context)context).OnRemove();
        else if (firstContext == this)
            firstContext = null;
    }

    public virtual void OnRemove() { }

    public void AddView(IView view)
    {
        if (MediationBinder is null)
            viewCache.Add(view);
        else
            MediationBinder.Trigger(MediationEvent.AWAKE, view);
    }

    public void RemoveView(IView view) => MediationBinder?.Trigger(MediationEvent.DESTROYED, view);

    public void EnableView(IView view) => MediationBinder?.Trigger(MediationEvent.ENABLED, view);

    public void DisableView(IView view) => MediationBinder?.Trigger(MediationEvent.DISABLED, view);

    protected void InstantiateCoreComponents()
    {
        InjectionBinder.Bind<SceneObject>().ToValue(ContextView).ToName(ContextKeys.CONTEXT_VIEW);
        CommandBinder = InjectionBinder.GetInstance<ICommandBinder>();
        Dispatcher = InjectionBinder.GetInstance<IEventDispatcher>(ContextKeys.CONTEXT_DISPATCHER);
        MediationBinder = InjectionBinder.GetInstance<IMediationBinder>();
    }

    /// <summary>Mediates the views that came before the mediation binder existed, then the context's own view.</summary>
    protected void MediateWaitingViews()
    {
        foreach (var view in viewCache)
            AddView(view);
        viewCache.Clear();
        if (ContextView.GetComponent<IContextView>() is { } own)
            AddView(own);
    }

    private void BindCoreComponents()
    {
        if (InjectionBinder.CrossContextBinder is null)
        {
            InjectionBinder.CrossContextBinder = new InjectionBinder();
            InjectionBinder.Bind<IEventDispatcher>().To<EventDispatcher>()
                .ToName(ContextKeys.CROSS_CONTEXT_DISPATCHER).ToSingleton().CrossContext();
        }
        InjectionBinder.Bind<IInstanceProvider>().Bind<IInjectionBinder>().Bind<ICrossContextInjectionBinder>().ToValue(InjectionBinder);
        InjectionBinder.Bind<IContext>().ToValue(this).ToName(ContextKeys.CONTEXT);
        InjectionBinder.Bind<ICommandBinder>().To<SignalCommandBinder>().ToSingleton();
        InjectionBinder.Bind<IEventDispatcher>().To<EventDispatcher>();
        InjectionBinder.Bind<IEventDispatcher>().To<EventDispatcher>().ToName(ContextKeys.CONTEXT_DISPATCHER).ToSingleton();
        InjectionBinder.Bind<IMediationBinder>().To<SignalMediationBinder>().ToSingleton();
    }
}
