using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers popups to all contexts.</summary>
public sealed class MessageManagerContextPlugin : ContextPlugin
{
    /// <summary>The canvas that popups stand on.</summary>
    public Canvas? MessageCanvas;

    [Stored] public MessageManager MessageManager { get; } = new();

    public override Promise BindComponents(StandardContext context)
    {
        MessageManager.CanvasTransform = MessageCanvas?.Transform;
        context.InjectionBinder.Bind<MessageManager>().ToValue(MessageManager).ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        context.InjectionBinder.GetInstance<MessageManager>().MapBindings(context);
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context) => context.InjectionBinder.Unbind<MessageManager>();
}
