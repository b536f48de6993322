using Thornmaw.Engine;
using Vexil.extensions.context;

namespace Corvane.Bloomet.Context;

/// <summary>
/// A context whose plugins add its bindings. Each phase calls one plugin after the other and waits for it; a failure ends the
/// phase.
/// </summary>
public sealed class StandardContext : Vexil.extensions.context.Context
{
    private readonly List<IContextPlugin> _plugins;

    /// <summary>Binds the core and lets the plugins add theirs. Starting and launching is up to the owner.</summary>
    public StandardContext(Behaviour? contextView, ContextStartupFlags flags, IEnumerable<IContextPlugin>? plugins)
        : base(contextView, flags)
    {
        _plugins = [.. plugins ?? []];
        InEachPlugin(plugin => plugin.BindContextComponents(this)).Done();
    }

    public IReadOnlyList<IContextPlugin> Plugins => _plugins;

    public override Promise Start() =>
        InEachPlugin(plugin => plugin.BeforeInstantiateCoreComponents(this))
            .Then(InstantiateCoreComponents)
            .Then(() => InEachPlugin(plugin => plugin.InstantiateContextComponents(this)))
            .Then(() => InEachPlugin(plugin => plugin.BindComponents(this)))
            .Then(MediateWaitingViews)
            .Then(() => InEachPlugin(plugin => plugin.AfterBind(this)));

    public override Promise Launch()
    {
        Dispatcher.Dispatch(ContextEvent.START);
        return InEachPlugin(plugin => plugin.Prelaunch(this)).Then(() =>
        {
            foreach (var plugin in _plugins)
                plugin.Launch(this);
        });
    }

    public override void OnRemove()
    {
        foreach (var plugin in _plugins)
            plugin.UnbindComponents(this);
    }

    private Promise InEachPlugin(Func<IContextPlugin, Promise> hook) =>
        Promise.Sequence(_plugins.Select(plugin => (Func<Promise>)(() => hook(plugin))));
}
