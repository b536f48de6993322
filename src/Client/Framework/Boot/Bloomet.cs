using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet;

/// <summary>
/// The root of the running program. It loads the boot plugins on its object and below, then everything in the scenes that
/// waited for them. The first scene to need it brings it to life; it stays until the program ends.
/// </summary>
public sealed class Bloomet : Behaviour
{
    private const string AlreadyLoaded = "BOOT: Application is already loaded";
    private static Promise _loadedPromise = new("Boot");
    private static Promise _hierarchyLoaderControlPromise = new("Boot of the scenes");
    private static bool _loadRequested;

    static Bloomet() => GameLoop.WasReset += static () =>
        (_loadedPromise, _hierarchyLoaderControlPromise, _loadRequested, Instance) = (new("Boot"), new("Boot of the scenes"), false, null);

    /// <summary>The boot root; null until the first scene asks for it.</summary>
    public static Bloomet? Instance { get; private set; }

    /// <summary>Resolves when every boot plugin has loaded.</summary>
    public static Promise Loaded => _loadedPromise;

    /// <summary>Boots the program, once. Uses the boot root in the scene, or else makes one from the template.</summary>
    public static Promise LoadFrom(Bloomet? template)
    {
        _loadRequested = true;
        _loadedPromise.Done();
        if (Instance is not null)
            return _loadedPromise;
        Instance = Objects.Find<Bloomet>() ?? Make(template);
        Instance.SceneObject.KeepAcrossScenes();
        Instance.StartLoad();
        return _loadedPromise;
    }

    /// <summary>Loads an item that has no loader above it in its scene, as soon as the program has booted.</summary>
    public static void RegisterChild(ILoadable item) =>
        _hierarchyLoaderControlPromise.ThenLoad(item).CatchAndDone();

    protected override void OnCreated()
    {
        if (!_loadRequested)
            LoadFrom(this);
    }

    private static Bloomet Make(Bloomet? template)
    {
        if (!template.IsAlive())
            throw new ArgumentNullException(nameof(template), "There is no boot root, and no template to make one from.");
        var made = template.Instantiate();
        made.Name = $"[Bloomet] {template.Name}";
        return made;
    }

    private void StartLoad()
    {
        if (Instance != this)
            throw new InvalidOperationException(AlreadyLoaded);
        Load();
    }

    private void Load()
    {
        var plugins = SceneObject.GetComponentsInChildren<IBloometPlugin>().FindAll(static plugin => plugin.PluginEnabled);
        foreach (var plugin in plugins)
            plugin.Preload();
        Promise.Sequence(plugins.Select(static plugin => (Func<Promise>)plugin.Load)).Then(() =>
        {
            foreach (var plugin in plugins)
                plugin.Loaded();
            CompleteLoad();
            _hierarchyLoaderControlPromise.Resolve();
        }).CatchAndDone();
    }

    private void CompleteLoad()
    {
        if (Instance != this)
            throw new InvalidOperationException(AlreadyLoaded);
        _loadedPromise.Resolve();
    }
}
