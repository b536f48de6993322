using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.signal;
using Vexil.framework;

namespace Vexil.extensions.mediation;

/// <summary>Says which mediators belong to which view, and brings both together.</summary>
public interface IMediationBinder
{
    /// <summary>Begins the binding of a view's class to those of its mediators.</summary>
    MediationBinding Bind<TView>();

    void Unbind<TView>(object? name = null);

    void Trigger(MediationEvent happened, IView view);
}

/// <inheritdoc cref="IMediationBinder"/>
public sealed class SignalMediationBinder(IInjectionBinder injectionBinder) : Binder<MediationBinding>, IMediationBinder
{
    public void Trigger(MediationEvent happened, IView view)
    {
        // A view's events wait until its context is ready, and the view may have been destroyed by then.
        if (!view.IsAlive())
            return;
        var binding = GetBinding(view.GetType());
        if (happened == MediationEvent.AWAKE)
        {
            injectionBinder.Injector.Inject(view);
            foreach (var type in MediatorsOf(binding))
                Map(view, type, binding!);
            return;
        }
        foreach (var type in MediatorsOf(binding))
        {
            if (view.SceneObject.GetComponent(type) is not IMediator mediator)
                continue;
            switch (happened)
            {
                case MediationEvent.ENABLED:
                    mediator.OnEnabled();
                    break;
                case MediationEvent.DISABLED:
                    mediator.OnDisabled();
                    break;
                case MediationEvent.DESTROYED:
                    mediator.Remove();
                    ConnectSignals(mediator, toAdd: false);
                    break;
            }
        }
    }

    private static IEnumerable<Type> MediatorsOf(MediationBinding? binding) => binding?.Values.Cast<Type>() ?? [];

    private void Map(IView view, Type type, MediationBinding binding)
    {
        var viewType = view.GetType();
        if (type == viewType)
            throw new MediationException(MediationExceptionType.MEDIATOR_VIEW_STACK_OVERFLOW,
                $"{viewType}mapped to itself. The result would be a stack overflow.");
        if (view.SceneObject.GetComponent(type) is not IMediator mediator)
        {
            mediator = view.SceneObject.AddComponent(type) as IMediator
                ?? throw new MediationException(MediationExceptionType.NULL_MEDIATOR,
                    $"The view: {viewType} is mapped to mediator: {type}. AddComponent resulted in null, because {type.Name} is not an engine behaviour.");
            ConnectSignals(mediator, toAdd: true);
            mediator.PreRegister();
            InjectWithView(mediator, view, binding.Abstraction ?? viewType);
            mediator.Register();
        }
        if (view.Enabled)
            mediator.OnEnabled();
    }

    // The view is bound only while its own mediator is injected, so that no other object gets it.
    private void InjectWithView(IMediator mediator, IView view, Type type)
    {
        injectionBinder.Bind(type).ToValue(view).ToInject(false);
        try
        {
            injectionBinder.Injector.Inject(mediator);
        }
        finally
        {
            injectionBinder.Unbind(type);
        }
    }

    private void ConnectSignals(IMediator mediator, bool toAdd)
    {
        foreach (var (method, signal) in ReflectionBinder.Get(mediator.GetType()).SignalMethods)
            ((BaseSignal)injectionBinder.GetInstance(signal)!).Connect(mediator, method, toAdd);
    }
}
