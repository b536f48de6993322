using Thornmaw.Engine;

namespace Vexil.extensions.context;

/// <summary>Gives a context its place in a scene.</summary>
public class ContextView : Behaviour, IContextView
{
    private readonly Promise _onContextReady = new("Context");

    public IContext? Context { get; set; }

    public Promise OnContextReady => _onContextReady;

    protected override void OnDestroyed()
    {
        if (Context is not null)
            Vexil.extensions.context.Context.firstContext?.RemoveContext(Context);
    }
}
