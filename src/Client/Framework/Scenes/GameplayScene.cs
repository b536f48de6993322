using Thornmaw.Utilities;
using Scene = Corvane.Bloomet.Context.SceneService.Scene;

namespace Thornmaw.Client;

/// <summary>The root of a match's scene.</summary>
public sealed class GameplayScene : Scene
{
    protected override void OnCreated()
    {
        base.OnCreated();
        // What was pooled stood in the scene of the match before.
        SceneObjectEditorExtension.ClearAllPools();
    }
}
