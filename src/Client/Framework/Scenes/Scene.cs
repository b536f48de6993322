using Thornmaw.Engine;
using EngineScene = Thornmaw.Engine.Scene;

namespace Corvane.Bloomet.Context.SceneService;

/// <summary>
/// The root of a scene. Enabling it boots the program if that has not happened yet, so that any scene can be opened first.
/// Everything below it waits until the scene service has prepared it.
/// </summary>
public class Scene : LoadableHierarchyItem
{
    [Stored] private Bloomet? _bloometPrefab;

    public EngineScene EngineScene => SceneObject.Scene;

    /// <summary>The name of the scene, not of the object.</summary>
    public new string Name => EngineScene.Name;

    protected override void OnEnabled() => Bloomet.LoadFrom(_bloometPrefab);
}
