using Thornmaw.Engine;

namespace Thornmaw.Utilities;

/// <summary>The pool's operations, called on the object itself.</summary>
public static class PoolControllerExtensions
{
    public static SceneObject SpawnPoolInstance(this SceneObject template, Transform? parent = null, bool activate = false) =>
        PoolController.SpawnInstance(template, parent, activate);

    public static T? SpawnPoolInstance<T>(this SceneObject template, Transform? parent = null, bool activate = false) where T : class =>
        PoolController.SpawnInstance<T>(template, parent, activate);

    public static void DespawnPoolInstance(this SceneObject? instance) => PoolController.DespawnInstance(instance);

    public static void SetPoolInstanceActive(this SceneObject? instance, bool active, bool includeChildPoolables = false) =>
        PoolController.SetInstanceActive(instance, active, includeChildPoolables);
}
