using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.UI;

namespace Thornmaw.Client;

/// <summary>Wires the views of the HUD to their mediators.</summary>
public sealed class BrakkaUIContext : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<BrakkaUIView>().To<BrakkaUIMediator>();
        context.MediationBinder.Bind<ChallengeProgressWidgetView>().To<ChallengeProgressWidgetMediator>();
        context.MediationBinder.Bind<ObjectiveMessageView>().To<ObjectiveMessageMediator>();
        context.MediationBinder.Bind<SituationReportView>().To<SituationReportMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.MediationBinder!.Unbind<BrakkaUIView>();
        context.MediationBinder.Unbind<ChallengeProgressWidgetView>();
        context.MediationBinder.Unbind<ObjectiveMessageView>();
        context.MediationBinder.Unbind<SituationReportView>();
    }
}
