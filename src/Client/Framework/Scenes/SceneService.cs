using System.Collections;
using Thornmaw;
using Thornmaw.Engine;
using Vexil.extensions.context;
using Vexil.extensions.injector;
using EngineScene = Thornmaw.Engine.Scene;

namespace Corvane.Bloomet.Context.SceneService;

/// <inheritdoc cref="ISceneService"/>
public sealed class SceneService : ISceneService
{
    private readonly Dictionary<EngineScene, Promise<Scene>> _preparing = [];

    [Inject(ContextKeys.CONTEXT_VIEW)] public SceneObject ContextView { get; set; } = null!;

    [Inject] public IInjectionBinder Injector { get; set; } = null!;

    /// <summary>Lives as long as the program, so no change of scene stops a routine of the service.</summary>
    private Behaviour CoroutineTarget => ContextView.GetComponent<Behaviour>()!;

    public void WarmUp()
    {
        var open = Scenes.All.ToArray();
        CoroutineTarget.StartRoutine(OneAfterTheOther());

        IEnumerator OneAfterTheOther()
        {
            foreach (var scene in open)
                yield return LoadRoot(scene, new(), null);
        }
    }

    public Promise<Scene> InstantiateScene(string name, object? configuration = null, Func<string, SceneLoadMode, SceneLoad>? activator = null)
    {
        var promise = new Promise<Scene>($"Scene {name}");
        var load = (activator ?? Scenes.Load)(name, SceneLoadMode.Additive);
        if (load.Scene is { } scene)
            CoroutineTarget.StartRoutine(LoadRoot(scene, promise, configuration));
        else
            promise.Reject(new InvalidOperationException($"Scene was scheduled but not found: {name}"));
        return promise;
    }

    public Promise<Scene?> InstantiateSingletonScene(string name, object? configuration = null)
    {
        if (Scenes.Find(name) is not { } open)
            return InstantiateScene(name, configuration).Then<Scene?>(static root => root);
        if (_preparing.TryGetValue(open, out var preparing))
            return preparing.Then<Scene?>(static root => root);
        var found = new Promise<Scene?>(name);
        found.Resolve(RootOf(open));
        return found;
    }

    /// <summary>Always throws: a match needs the handshake of <see cref="Thornmaw.Client.GamePlayConfig"/>.</summary>
    public Promise<Scene> InstantiateSceneLockstep(string name, Thornmaw.Simulation.RuntimeConfig config, string? replayMatchId) =>
        throw new NotSupportedException("InstantiateSceneLockstep has been depreciated. Use GamePlayConfig.LoadMatch instead.");

    public Promise DisposeScene(Scene root)
    {
        var scene = root.EngineScene;
        return root.GetComponent<IUnloadable>() is { } unloadable
            ? unloadable.Unload().Then(unloadable.Unloaded).Then(() => DisposeScene(scene))
            : DisposeScene(scene);
    }

    public Promise DisposeScene(EngineScene scene)
    {
        Scenes.Unload(scene);
        return PromiseHelper.Resolved;
    }

    public Promise InjectScene(EngineScene scene, object? configuration = null) => Prepare(scene, configuration).Demphen();

    private IEnumerator LoadRoot(EngineScene scene, Promise<Scene> promise, object? configuration)
    {
        _preparing[scene] = promise;
        // A scene that could not be built, or was closed again, is no longer listed.
        while (!scene.IsLoaded && Scenes.All.Contains(scene))
            yield return null;
        if (scene.IsLoaded)
            Prepare(scene, configuration).Done(Succeed, Fail);
        else
            Fail(new InvalidOperationException($"Scene {scene.Name} was closed before it had loaded."));

        void Succeed(Scene root)
        {
            _preparing.Remove(scene);
            promise.Resolve(root);
        }

        void Fail(Exception error)
        {
            _preparing.Remove(scene);
            Log.Exception(error);
            promise.Reject(error);
        }
    }

    private Promise<Scene> Prepare(EngineScene scene, object? configuration)
    {
        var root = RootOf(scene) ?? MakeRoot(scene);
        var loader = root.GetComponent<ILoadable>()!;
        var prepared = new Promise<Scene>($"Root of {scene.Name}");
        PromiseHelper.Resolved
            .Then(() => { Injector.Injector.Inject(loader); })
            .Then(() => root.GetComponent<IConfigurable>()?.Configure(configuration) ?? PromiseHelper.Resolved)
            .Then(loader.Load)
            .Then(loader.Loaded)
            .Done(() => prepared.Resolve(root), error =>
            {
                Log.Error($"Failed loading scene {scene.Name}");
                prepared.Reject(error);
            });
        return prepared;
    }

    private static Scene? RootOf(EngineScene scene) =>
        scene.Roots.Select(static root => root.GetComponent<Scene>()).FirstOrDefault(static root => root is not null);

    private static Scene MakeRoot(EngineScene scene)
    {
        var made = new SceneObject("Scene", null, active: false);
        Scenes.Move(made, scene);
        var root = made.AddComponent<Scene>();
        made.SetActive(true);
        return root;
    }
}
