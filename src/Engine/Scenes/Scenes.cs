using System.Collections;

namespace Thornmaw.Engine;

/// <summary>The scenes that are open. New objects go into the active one.</summary>
public static class Scenes
{
    private static readonly List<Scene> Open = [];
    private static readonly List<SceneLoad> Loads = [];
    private static readonly Dictionary<string, Action> Defined = [];
    private static Scene? _filling;

    /// <summary>Holds what survives every change of scene; it is never listed.</summary>
    public static Scene Persistent { get; private set; } = Scene.OpenEmpty("Persistent");

    public static Scene Active { get; private set; } = OpenEmpty();

    /// <summary>Open scenes in the order of their loading, also those that are still being loaded.</summary>
    public static IReadOnlyList<Scene> All => Open;

    /// <summary>The names that <see cref="Load"/> knows, in alphabetical order.</summary>
    public static IEnumerable<string> Names =>
        Defined.Keys.Union(Directory.GetFiles(Content.PathOf("scenes"), "*.xml").Select(static file => Path.GetFileNameWithoutExtension(file)))
            .Order(StringComparer.OrdinalIgnoreCase);

    internal static Scene ForNewObjects => _filling ?? Active;

    /// <summary>Raised when a scene is open and all its objects are running.</summary>
    public static event Action<Scene, SceneLoadMode>? Loaded;

    /// <summary>The old active scene and the new one.</summary>
    public static event Action<Scene, Scene>? ActiveChanged;

    public static Scene? Find(string name) => Open.Find(scene => scene.Name == name);

    /// <summary>
    /// Describes a scene in code; it takes precedence over a file of that name. All objects that <paramref name="fill"/>
    /// creates belong to the scene, and their hooks run when it has returned.
    /// </summary>
    public static void Define(string name, Action fill) => Defined[name] = fill;

    /// <summary>
    /// Loads the scene defined under that name, or the file of that name in the folder "scenes". The scene is listed
    /// at once and activated at the start of a later frame. An unknown name is logged and not listed.
    /// </summary>
    public static SceneLoad Load(string name, SceneLoadMode mode = SceneLoadMode.Single)
    {
        var fill = Defined.GetValueOrDefault(name) ?? FromFile(name);
        if (fill is null)
        {
            var fault = new FileNotFoundException($"There is no scene '{name}': neither code nor a file scenes/{name}.xml describes it.");
            Log.Exception(fault);
            return new(null, mode, static () => { }) { Fault = fault };
        }
        var scene = new Scene(name);
        Open.Add(scene);
        var load = new SceneLoad(scene, mode, fill);
        Loads.Add(load);
        return load;
    }

    /// <summary>Destroys the scene's objects before it returns. When it was the active one, the next takes its place.</summary>
    public static void Unload(Scene scene)
    {
        if (!Open.Remove(scene))
            return;
        scene.Close();
        if (Loads.Find(load => load.Scene == scene) is { } load)
        {
            Loads.Remove(load);
            load.Finish();
        }
        if (Active == scene)
            Activate(Open.Find(other => other.IsLoaded) ?? OpenEmpty());
    }

    /// <summary>Makes an open scene the one that new objects go into.</summary>
    public static void Activate(Scene scene)
    {
        if (Active == scene)
            return;
        var old = Active;
        Active = scene;
        TellActiveChanged(old, scene);
    }

    /// <summary>Moves a root object, and what is below it, into another scene.</summary>
    public static void Move(SceneObject root, Scene scene)
    {
        if (root.Transform.Parent is not null)
            throw new ArgumentException($"'{root.Name}' has a parent: only roots move between scenes.", nameof(root));
        root.Scene.RemoveRoot(root);
        scene.AddRoot(root);
        root.RefreshActivity();
    }

    /// <summary>
    /// Builds scenes, and activates those that may be. Runs at the start of a frame, when no object is in the middle of
    /// anything.
    /// </summary>
    internal static void FinishLoads()
    {
        // What the hooks of a new scene load in turn waits for the next frame.
        foreach (var load in Loads.ToArray())
        {
            if (!Loads.Contains(load))
                continue;
            // A scene that cannot be built must not cost the player the one that is open.
            if (!load.IsFilled && !TryFill(load))
                Unload(load.Scene!);
            else if (load.AllowActivation)
                Finish(load);
        }
    }

    internal static void Reset()
    {
        Defined.Clear();
        Loads.Clear();
        foreach (var scene in Open.ToArray())
            scene.Close();
        Open.Clear();
        Persistent.Close();
        Persistent = Scene.OpenEmpty("Persistent");
        Active = OpenEmpty();
        (Loaded, ActiveChanged) = (null, null);
    }

    /// <summary>Reads the templates that a scene's file consists of, one a frame, so that the scene opens sooner. To be run as a routine.</summary>
    public static IEnumerator Prepare(string name)
    {
        var file = Content.PathOf($"scenes/{name}.xml");
        if (!File.Exists(file))
            yield break;
        foreach (var template in ObjectReader.TemplatesOf(file))
        {
            yield return null;
            // Faults in a template are reported when the scene itself is loaded.
            Resources.LoadAsync<SceneObject>(template).Catch(static _ => { });
        }
    }

    private static Action? FromFile(string name)
    {
        var file = Content.PathOf($"scenes/{name}.xml");
        return File.Exists(file) ? () => ObjectReader.ReadScene(file).ForEach(root => root.Enter(null)) : null;
    }

    private static void Finish(SceneLoad load)
    {
        Loads.Remove(load);
        var (scene, old) = (load.Scene!, Active);
        if (load.Mode == SceneLoadMode.Single)
        {
            Active = scene;
            foreach (var other in Open.Where(other => other != scene && other.IsLoaded).ToArray())
            {
                Open.Remove(other);
                other.Close();
            }
            Clock.SceneLoaded();
        }
        scene.Activate();
        load.Finish();
        if (load.Mode == SceneLoadMode.Single)
            TellActiveChanged(old, scene);
        foreach (var listener in Delegate.EnumerateInvocationList(Loaded))
            Log.Guard(() => listener(scene, load.Mode), scene);
    }

    private static void TellActiveChanged(Scene old, Scene scene)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(ActiveChanged))
            Log.Guard(() => listener(old, scene), scene);
    }

    private static bool TryFill(SceneLoad load)
    {
        _filling = load.Scene;
        try
        {
            load.Fill();
            return true;
        }
        catch (Exception exception)
        {
            load.Fault = exception;
            Log.Exception(exception, load.Scene);
            return false;
        }
        finally
        {
            _filling = null;
        }
    }

    private static Scene OpenEmpty()
    {
        var scene = Scene.OpenEmpty("");
        Open.Add(scene);
        return scene;
    }
}
