using Thornmaw.Engine;

namespace Corvane.Bloomet.Context.SceneService;

/// <summary>
/// Offers the scene service to all contexts and has it prepare the first scene. It must stand before any plugin that opens
/// a scene on launch, or that scene would be prepared twice.
/// </summary>
public sealed class SceneServicePlugin : ContextPlugin
{
    public ISceneService? SceneService { get; private set; }

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<ISceneService>().To<SceneService>().ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    public override void Launch(StandardContext context)
    {
        SceneService = context.InjectionBinder.GetInstance<ISceneService>();
        SceneService.WarmUp();
    }

    public override void UnbindComponents(StandardContext context) => context.InjectionBinder.Unbind<ISceneService>();
}

/// <summary>Opens the scene of things that have to be there for the whole run, beside whatever else is open.</summary>
public sealed class ProxySceneContextPlugin : ContextPlugin
{
    public override void Launch(StandardContext context) =>
        context.InjectionBinder.GetInstance<ISceneService>().InstantiateScene("ProxyScene");

    public override void UnbindComponents(StandardContext context) { }
}
