using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client.DevScenes;

/// <summary>A worked example: gives a view its mediator.</summary>
public sealed class ViewMediatorExamplePlugin : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<MyView>().To<MyViewMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.MediationBinder!.Unbind<MyView>();
}

/// <summary>A view with nothing to load.</summary>
public sealed class MyView : View;

/// <summary>Says when the context has joined it to its view.</summary>
public sealed class MyViewMediator : Mediator
{
    [Inject] public MyView View { get; set; } = null!;

    protected override void OnRegister() => Log.Information("Registered");
}
