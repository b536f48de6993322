using Thornmaw.Engine;

namespace ZindleTools.Utilities;

public static class SceneObjectExtensions
{
    public static bool GetActive(this SceneObject sceneObject) => sceneObject.ActiveInHierarchy;
}
