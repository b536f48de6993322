using Thornmaw.Engine;
using Thornmaw.Utilities;
using Scene = Corvane.Bloomet.Context.SceneService.Scene;

namespace Thornmaw.Client;

/// <summary>The root of a match's scene. The match ends with it.</summary>
public sealed class GameplayScene : Scene
{
    protected override void OnCreated()
    {
        base.OnCreated();
        // The plain pools would still list objects of the previous match's scene. PoolController finds out by itself.
        SceneObjectEditorExtension.ClearAllPools();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        LockstepRunner.Current.OrNothing()?.Shutdown();
    }
}
