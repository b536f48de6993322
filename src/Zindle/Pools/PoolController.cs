using Thornmaw.Engine;

namespace Thornmaw.Utilities;

/// <summary>
/// Lends copies of template objects and takes them back, so that effects, markers and list rows are made once and used again. An
/// instance itself knows whether it is in use, by its <see cref="IPoolable"/> components, or by its active flag when it has none.
/// A caller that spawns an instance without activating it must activate it itself, or the next caller gets the same one.
/// </summary>
public sealed class PoolController : DataAsset
{
    private static readonly Dictionary<SceneObject, List<SceneObject>> template = [];

    public static SceneObject SpawnInstance(SceneObject template, Transform? parent = null, bool activate = false)
    {
        var instances = InstancesOf(template);
        var instance = TakeFree(instances);
        if (instance is null)
        {
            instance = template.Instantiate(parent);
            instances.Add(instance);
        }
        else
            instance.Transform.SetParent(parent);
        instance.Transform.LocalPosition = default;
        if (activate)
            SetInstanceActive(instance, true);
        return instance;
    }

    /// <summary>Returns a component of the instance. A missing one is added, unless the type is an interface.</summary>
    public static T? SpawnInstance<T>(SceneObject template, Transform? parent = null, bool activate = false) where T : class
    {
        var instance = SpawnInstance(template, parent, activate);
        var found = instance.GetComponent<T>();
        return found ?? (typeof(Component).IsAssignableFrom(typeof(T)) ? instance.AddComponent(typeof(T)) as T : null);
    }

    public static T SpawnInstance<T>(T template, Transform? parent = null, bool activate = false) where T : Component =>
        SpawnInstance<T>(Living(template).SceneObject, parent, activate)!;

    /// <summary>Hands over instances that exist already, such as those that stand in a scene file.</summary>
    public static void PrimePool(SceneObject template, IEnumerable<SceneObject> instances)
    {
        var known = InstancesOf(template);
        foreach (var instance in instances)
            if (!known.Contains(instance))
                known.Add(instance);
    }

    public static void PrimePool<T>(T template, IEnumerable<T> instances) where T : Component =>
        PrimePool(Living(template).SceneObject, instances.Select(instance => instance.SceneObject));

    public static void DespawnInstance(SceneObject? instance) => SetInstanceActive(instance, false, includeChildPoolables: true);

    public static void DespawnInstance<T>(T? instance) where T : Component => DespawnInstance(instance.OrNothing()?.SceneObject);

    public static void Activate(SceneObject? instance, bool includeChildPoolables = false) =>
        SetInstanceActive(instance, true, includeChildPoolables);

    public static void Activate<T>(T? instance, bool includeChildPoolables = false) where T : Component =>
        Activate(instance.OrNothing()?.SceneObject, includeChildPoolables);

    public static void Deactivate(SceneObject? instance) => DespawnInstance(instance);

    public static void Deactivate<T>(T? instance) where T : Component => DespawnInstance(instance);

    /// <summary>Leaves showing and hiding to the instance's poolables, and does it itself where there are none.</summary>
    public static void SetInstanceActive(SceneObject? instance, bool active, bool includeChildPoolables = false)
    {
        if (!instance.IsAlive())
            return;
        var poolables = ListPool<IPoolable>.GetList();
        try
        {
            // The object's own poolables count even while it is hidden, or it could never be taken into use again.
            instance.GetComponents(poolables);
            if (includeChildPoolables)
                for (var i = 0; i < instance.Transform.Children.Count; i++)
                    instance.Transform.Children[i].SceneObject.GetComponentsInChildren(poolables);
            if (poolables.Count == 0)
                instance.SetActive(active);
            foreach (var poolable in poolables)
            {
                if (active)
                    poolable.Activate();
                else
                    poolable.Deactivate();
            }
        }
        finally
        {
            ListPool<IPoolable>.RecycleList(poolables);
        }
    }

    public static bool IsActive(SceneObject instance)
    {
        Living(instance);
        var poolables = ListPool<IPoolable>.GetList();
        try
        {
            instance.GetComponents(poolables);
            foreach (var poolable in poolables)
                if (!poolable.IsActive)
                    return false;
            return poolables.Count > 0 || instance.ActiveSelf;
        }
        finally
        {
            ListPool<IPoolable>.RecycleList(poolables);
        }
    }

    public static bool IsActive<T>(T instance) where T : Component =>
        Living(instance) is IPoolable poolable ? poolable.IsActive : IsActive(instance.SceneObject);

    /// <summary>Forgets all instances. They stay in their scene.</summary>
    public static void FlushAll()
    {
        foreach (var instances in template.Values)
            instances.Clear();
    }

    public static void FlushAllByTemplate(SceneObject template)
    {
        if (PoolController.template.TryGetValue(template, out var instances))
            instances.Clear();
    }

    public static void FlushAllByTemplate<T>(T template) where T : Component => FlushAllByTemplate(template.SceneObject);

    // An asset of this class gives wired events something to call.

    public SceneObject SpawnInstanceHelper(SceneObject template, Transform? parent, bool activate) =>
        SpawnInstance(template, parent, activate);

    public void DespawnInstanceHelper(SceneObject? instance) => DespawnInstance(instance);

    public void SetInstanceActiveHelper(SceneObject? instance) => Activate(instance);

    public void SetInstanceInactiveHelper(SceneObject? instance) => Deactivate(instance);

    public void FlushAllHelper() => FlushAll();

    public void FlushAllByTemplateHelper(SceneObject template) => FlushAllByTemplate(template);

    private static SceneObject? TakeFree(List<SceneObject> instances)
    {
        SceneObject? free = null;
        var sawDestroyed = false;
        foreach (var instance in instances)
        {
            if (instance.IsDestroyed)
                sawDestroyed = true;
            else if (!IsActive(instance))
            {
                free = instance;
                break;
            }
        }
        if (sawDestroyed)
            instances.RemoveAll(static instance => instance.IsDestroyed);
        return free;
    }

    private static List<SceneObject> InstancesOf(SceneObject key)
    {
        if (template.TryGetValue(Living(key), out var instances))
            return instances;
        // Templates that lived in a scene went with it; keeping their entries would make every match leave some behind.
        foreach (var gone in template.Keys.Where(static known => known.IsDestroyed).ToArray())
            template.Remove(gone);
        return template[key] = [];
    }

    private static T Living<T>(T? candidate) where T : class =>
        candidate.IsAlive() ? candidate : throw new ArgumentNullException(nameof(candidate), $"There is no living {typeof(T).Name} to spawn or ask.");
}
