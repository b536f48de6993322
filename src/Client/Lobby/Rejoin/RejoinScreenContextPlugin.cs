using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the rejoin screen to all contexts.</summary>
public sealed class RejoinScreenContextPlugin : ContextPlugin
{
    public RejoinScreen? RejoinScreen;

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<IRejoinScreen>().ToValue(RejoinScreen).CrossContext();
        context.InjectionBinder.Bind<IRejoinScreenService>().To<RejoinScreenService>().ToSingleton().CrossContext();
        context.MediationBinder!.Bind<RejoinScreenView>().To<RejoinScreenMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<IRejoinScreen>();
        context.InjectionBinder.Unbind<IRejoinScreenService>();
        context.MediationBinder!.Unbind<RejoinScreenView>();
    }
}
