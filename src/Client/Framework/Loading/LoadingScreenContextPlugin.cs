using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the loading screen to all contexts.</summary>
public sealed class LoadingScreenContextPlugin : ContextPlugin
{
    public LoadingScreenClass? LoadingScreen;

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<ILoadingScreen>().ToValue(LoadingScreen).CrossContext();
        context.InjectionBinder.Bind<ILoadingScreenService>().To<LoadingScreenService>().ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    /// <summary>Injects the loading screen only now, when all the services that it needs are bound.</summary>
    public override Promise AfterBind(StandardContext context)
    {
        if (LoadingScreen.IsAlive())
            context.InjectionBinder.Injector.Inject(LoadingScreen);
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<ILoadingScreen>();
        context.InjectionBinder.Unbind<ILoadingScreenService>();
    }
}
