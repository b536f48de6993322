using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Gives the upgrade screen its mediator, in whichever scene it stands.</summary>
public sealed class UpgradeStatsContextMod : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<UpgradeStatsView>().To<UpgradeStatsMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.MediationBinder!.Unbind<UpgradeStatsView>();
}
