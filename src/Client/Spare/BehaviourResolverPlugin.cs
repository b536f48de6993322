using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.framework;

namespace Corvane.Bloomet.Context;

/// <summary>Reserves a context for resolving behaviours that aren't injected, but the resolving isn't supported.</summary>
public sealed class BehaviourResolverPlugin : ContextPlugin
{
    private static ICrossContextInjectionBinder? _injectionBinder;

    static BehaviourResolverPlugin() => GameLoop.WasReset += static () => _injectionBinder = null;

    public override Promise BindComponents(StandardContext context)
    {
        if (_injectionBinder is not null)
            throw new BinderException(BinderExceptionType.CONFLICT_IN_BINDER, "Binding Conflict: _injectionBinder was already binded.");
        _injectionBinder = context.InjectionBinder;
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        if (_injectionBinder == context.InjectionBinder)
            _injectionBinder = null;
    }

    public static Promise<T> Resolve<T>(object key) =>
        Promise<T>.Rejected(new NotSupportedException("BehaviourResolverPlugin is not supported"));
}
