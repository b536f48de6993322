using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The mediator of the match report. It has nothing to do, because the view asks the server itself.</summary>
public sealed class SituationReportMediator : Mediator
{
    [Inject] public SituationReportView View { get; set; } = null!;
}
