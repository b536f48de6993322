using Thornmaw.Engine;
using Vexil.extensions.context;

namespace Corvane.Bloomet.Context;

/// <summary>Builds the main context while the program boots. It lives for the whole run, and its plugins stand below it.</summary>
public sealed class BloometContextPlugin : ContextView, IBloometPlugin
{
    [Stored] private bool _enabled = true;

    public bool PluginEnabled => _enabled;

    public void Preload() { }

    public Promise Load()
    {
        Context = new StandardContext(this, ContextStartupFlags.MANUAL_MAPPING | ContextStartupFlags.MANUAL_LAUNCH, ContextPlugin.Below(SceneObject));
        return Context.Start();
    }

    /// <summary>The boot goes on without waiting for the launch; views wait until the context is ready.</summary>
    public void Loaded() => Context!.Launch().Then(OnContextReady.Resolve).Done();
}

/// <summary>Finds the main context.</summary>
public static class BloometExtensions
{
    private static IContextView? _mainContextViewCache;

    /// <summary>Null before the program boots.</summary>
    public static IContextView? GetMainContext(this Bloomet? bloomet)
    {
        if (!bloomet.IsAlive())
            return null;
        if (!_mainContextViewCache.IsAlive())
            _mainContextViewCache = bloomet.SceneObject.GetComponentInChildren<IContextView>();
        return _mainContextViewCache;
    }

    /// <summary>A service of the main context, for code that can't have it injected.</summary>
    public static T GetService<T>(this Bloomet? bloomet) => ((StandardContext)bloomet.GetMainContext()!.Context!).InjectionBinder.GetInstance<T>();
}
