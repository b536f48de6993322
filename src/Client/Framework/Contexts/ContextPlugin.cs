using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet.Context;

/// <summary>
/// Adds something to a context. The hooks run in this order: bind context components, before instantiate, instantiate
/// context components, bind components, after bind; then prelaunch and launch; at the end unbind.
/// </summary>
public interface IContextPlugin
{
    bool PluginEnabled { get; }

    Promise BindContextComponents(StandardContext context);

    Promise InstantiateContextComponents(StandardContext context);

    /// <summary>The place to bind services, signals, and views to mediators.</summary>
    Promise BindComponents(StandardContext context);

    void UnbindComponents(StandardContext context);

    Promise AfterBind(StandardContext context);

    void Launch(StandardContext context);

    Promise Prelaunch(StandardContext context);

    Promise BeforeInstantiateCoreComponents(StandardContext context);
}

/// <summary>A context plugin that stands below the context's view.</summary>
public abstract class ContextPlugin : Behaviour, IContextPlugin
{
    [Stored] private bool _pluginEnabled = true;

    public virtual bool PluginEnabled => _pluginEnabled;

    public virtual Promise BindContextComponents(StandardContext context) => PromiseHelper.Resolved;

    public virtual Promise InstantiateContextComponents(StandardContext context) => PromiseHelper.Resolved;

    public virtual Promise BindComponents(StandardContext context) => PromiseHelper.Resolved;

    public abstract void UnbindComponents(StandardContext context);

    public virtual Promise AfterBind(StandardContext context) => PromiseHelper.Resolved;

    public virtual void Launch(StandardContext context) { }

    public virtual Promise Prelaunch(StandardContext context) => PromiseHelper.Resolved;

    public virtual Promise BeforeInstantiateCoreComponents(StandardContext context) => PromiseHelper.Resolved;

    /// <summary>The plugins on an object and below that are switched on.</summary>
    internal static IEnumerable<IContextPlugin> Below(SceneObject place) =>
        place.GetComponentsInChildren<IContextPlugin>()
            .Where(static plugin => plugin.PluginEnabled && plugin is not Behaviour { Enabled: false });
}
