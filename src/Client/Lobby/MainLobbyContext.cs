using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Wires the screens, named objects and signals of the menu.</summary>
public sealed class MainLobbyContext : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<LoadoutView>().To<LoadoutMediator>();
        context.CommandBinder.Bind<PositionCharacterSignal>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.CommandBinder.Unbind<PositionCharacterSignal>();
    }
}
