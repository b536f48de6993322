using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers push messages to all contexts.</summary>
public sealed class PushNotificationsPlugin : ContextPlugin
{
    private readonly PushNotificationService _pushNotificationService = new(new PushMessagingClient());

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<PushNotificationService>().ToValue(_pushNotificationService).CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        context.InjectionBinder.GetInstance<PushNotificationService>().BindComponents();
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        _pushNotificationService.UnbindComponents();
        context.InjectionBinder.Unbind<PushNotificationService>();
    }
}
