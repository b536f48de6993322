using Thornmaw;
using Thornmaw.Engine;
using Vexil.extensions.context;
using Vexil.extensions.mediation;

namespace Corvane.Bloomet.Context;

/// <summary>Builds a context for a part of a scene, from the plugins that stand below it and below no other context.</summary>
public class ChildContext : View, IContextView
{
    private readonly Promise _onContextReady = new("Context of a scene");

    public IContext? Context { get; set; }

    public Promise OnContextReady => _onContextReady;

    /// <summary>Resolves when everything is bound. A failure leaves it pending, so that nothing below loads.</summary>
    public override Promise Load()
    {
        var loaded = new Promise("Context of a scene");
        base.Load().Then(() =>
        {
            Context = new StandardContext(this, ContextStartupFlags.MANUAL_MAPPING | ContextStartupFlags.MANUAL_LAUNCH, OwnPlugins());
            return Context.Start();
        }).Then(() =>
        {
            Context!.Launch().CatchAndDone();
            _onContextReady.Resolve();
            loaded.Resolve();
        }).Done();
        return loaded;
    }

    protected override void OnDestroyed()
    {
        if (Context is not null)
            Vexil.extensions.context.Context.firstContext?.RemoveContext(Context);
    }

    private IEnumerable<IContextPlugin> OwnPlugins() =>
        ContextPlugin.Below(SceneObject).Where(plugin => plugin is Behaviour behaviour
            && behaviour.SceneObject.GetComponentInParent<IContextView>() == this);
}

/// <summary>Gives the views below it an existing context, which <see cref="SetReference"/> sets.</summary>
public sealed class ReferenceContext : View, IContextView
{
    private IContext? _referenceContext;
    private Promise _referenceContextReady = new("Borrowed context");

    IContext? IContextView.Context
    {
        get => _referenceContext;
        set { }
    }

    public Promise OnContextReady => _referenceContextReady;

    public void SetReference(IContext context, Promise ready) => (_referenceContext, _referenceContextReady) = (context, ready);
}
