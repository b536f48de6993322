using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Ties the report to the HUD's context. The report asks the server by itself, so there is nothing else to pass on.</summary>
public sealed class SituationReportMediator : Mediator
{
    [Inject] public SituationReportView View { get; set; } = null!;
}
