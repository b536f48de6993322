using Thornmaw.Engine;
using EngineScene = Thornmaw.Engine.Scene;

namespace Corvane.Bloomet.Context.SceneService;

/// <summary>Opens and closes scenes, and prepares their roots: injected, configured and loaded.</summary>
public interface ISceneService
{
    /// <summary>Prepares the scenes that are open now.</summary>
    void WarmUp();

    /// <summary>Opens a scene beside the others and gives its root when that is prepared.</summary>
    /// <param name="name">A scene's name.</param>
    /// <param name="configuration">Handed to the root if it takes one.</param>
    /// <param name="activator">Opens the scene; null leaves that to the engine.</param>
    Promise<Scene> InstantiateScene(string name, object? configuration = null, Func<string, SceneLoadMode, SceneLoad>? activator = null);

    /// <summary>The root of the scene of that name, which is opened if necessary; null if the scene has no root.</summary>
    Promise<Scene?> InstantiateSingletonScene(string name, object? configuration = null);

    /// <summary>Lets the root finish what it has to, then closes its scene.</summary>
    Promise DisposeScene(Scene root);

    Promise DisposeScene(EngineScene scene);

    /// <summary>Prepares a scene that was not opened by this service.</summary>
    Promise InjectScene(EngineScene scene, object? configuration = null);
}
