using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Utilities;

/// <summary>
/// A plain pool for objects that know nothing of pooling: an instance is idle from <see cref="Pool"/> until it is handed out
/// again. Scenes clear it when they start, because their objects went with the scene before.
/// </summary>
public static class SceneObjectEditorExtension
{
    private static readonly Dictionary<SceneObject, List<SceneObject>> _inPool = [];
    private static readonly Dictionary<SceneObject, SceneObject> _inUse = [];

    /// <summary>The instance that has been idle for longest, or a new copy at the template's place.</summary>
    public static SceneObject GetOrCreate(this SceneObject template)
    {
        var instance = TakeIdle(template);
        instance?.SetActive(true);
        instance ??= template.Instantiate(template.Transform.Position, template.Transform.Rotation);
        _inUse[instance] = template;
        return instance;
    }

    /// <summary>Takes an instance back. An object that was never handed out is only put away.</summary>
    public static void Pool(this SceneObject instance)
    {
        instance.CleanUp();
        if (!_inUse.Remove(instance, out var template))
            return;
        if (!_inPool.TryGetValue(template, out var idle))
            _inPool[template] = idle = [];
        idle.Add(instance);
    }

    public static void CleanUp(this SceneObject instance)
    {
        if (instance.ActiveInHierarchy)
        {
            instance.Transform.SetParent(null);
            instance.SetActive(false);
        }
        instance.Transform.Position = Vector3.Zero;
        instance.Transform.Rotation = Quaternion.Identity;
    }

    /// <summary>Forgets the instances of a template. They stay in their scene.</summary>
    public static void ClearPool(this SceneObject template)
    {
        _inPool.Remove(template);
        foreach (var instance in _inUse.Where(pair => pair.Value == template).Select(pair => pair.Key).ToArray())
            _inUse.Remove(instance);
    }

    public static void ClearAllPools()
    {
        _inPool.Clear();
        _inUse.Clear();
    }

    private static SceneObject? TakeIdle(SceneObject template)
    {
        if (!_inPool.TryGetValue(template, out var idle))
            return null;
        idle.RemoveAll(static instance => instance.IsDestroyed);
        if (idle.Count == 0)
            return null;
        var oldest = idle[0];
        idle.RemoveAt(0);
        return oldest;
    }
}
