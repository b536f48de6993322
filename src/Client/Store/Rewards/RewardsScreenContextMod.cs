using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Gives the rewards screen its mediator.</summary>
public sealed class RewardsScreenContextMod : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<MainRewardsScreenView>().To<MainRewardsScreenMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.MediationBinder!.Unbind<MainRewardsScreenView>();
}
