using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets tutorials name the controls of screens that other files describe.</summary>
internal static class TreePaths
{
    /// <summary>The component at a path from the topmost object above this one; nothing while there is none.</summary>
    public static T? FindInTree<T>(this Transform place, string path) where T : Component
    {
        while (place.Parent is { } parent)
            place = parent;
        return path == "" ? null : place.Find(path)?.GetComponent<T>();
    }
}
