using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client.DevScenes;

/// <summary>A worked example: binds a named setting and a service, and uses them in the later phases of its context.</summary>
public sealed class ContextTestPlugin : ContextPlugin
{
    public bool MySetting;

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<bool>().ToValue(MySetting).ToName(nameof(MySetting));
        context.InjectionBinder.Bind<Service>().To<Service>();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context) => context.InjectionBinder.GetInstance<Service>().DownloadAssetBundle();

    public override void Launch(StandardContext context)
    {
        Log.Information($"Application started with MySetting set to {context.InjectionBinder.GetInstance<bool>(nameof(MySetting))}");
        context.InjectionBinder.GetInstance<Service>().DoSomething();
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<bool>(nameof(MySetting));
        context.InjectionBinder.Unbind<Service>();
    }
}

/// <summary>The service of <see cref="ContextTestPlugin"/>; each look-up makes a new one.</summary>
public sealed class Service
{
    [Inject(nameof(MySetting))] public bool MySetting { get; set; }

    public void DoSomething() => Log.Information($"Application started with Service - MySetting set to {MySetting}");

    /// <summary>Shows where a service would hold up the start of its context.</summary>
    public Promise DownloadAssetBundle()
    {
        Log.Information("Downloading Asset Bundle");
        return PromiseHelper.Resolved;
    }
}
