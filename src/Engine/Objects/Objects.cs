namespace Thornmaw.Engine;

/// <summary>Finds objects in the open scenes, in the order of the scenes and, within one, from top to bottom.</summary>
public static class Objects
{
    /// <summary>The first active component of a class or interface.</summary>
    public static T? Find<T>() where T : class
    {
        foreach (var root in Roots())
            if (!root.IsHidden && root.GetComponentInChildren<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>All active components of a class or interface; with <paramref name="includeInactive"/> all others too.</summary>
    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var root in Roots())
            if (includeInactive || !root.IsHidden)
                root.GetComponentsInChildren(found, includeInactive);
        return found;
    }

    public static SceneObject? FindWithTag(string tag) => WithTag(tag).FirstOrDefault();

    /// <summary>The active objects that carry a tag.</summary>
    public static IEnumerable<SceneObject> WithTag(string tag) =>
        FindAll<Transform>().Select(transform => transform.SceneObject).Where(found => found.Tag == tag);

    /// <summary>
    /// Everything of a type that the engine holds: components and objects in scenes, also inactive ones, then loaded
    /// templates and assets.
    /// </summary>
    public static IEnumerable<T> Held<T>() where T : class
    {
        var inScenes = FindAll<Component>(includeInactive: true).SelectMany(WithObject);
        return inScenes.Concat(Resources.Loaded.SelectMany(Parts)).OfType<T>();
    }

    private static IEnumerable<SceneObject> Roots() =>
        Scenes.All.Append(Scenes.Persistent).Where(scene => scene.IsRunning).SelectMany(scene => scene.Roots).ToArray();

    private static IEnumerable<EngineObject> Parts(EngineObject asset) =>
        asset is SceneObject template ? template.GetComponentsInChildren<Component>(true).SelectMany(WithObject) : [asset];

    // Lists a scene object together with its transform, so that every object comes exactly once.
    private static IEnumerable<EngineObject> WithObject(Component component) =>
        component is Transform ? [component.SceneObject, component] : [component];
}
