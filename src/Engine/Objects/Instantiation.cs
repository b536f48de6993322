using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Makes copies of objects and templates.</summary>
public static class Instantiation
{
    /// <summary>
    /// Copies an object with everything below it, or the object that a component belongs to, and returns the counterpart
    /// of the original. References inside the original point into the copy; listeners added by code stay behind. The
    /// copy keeps its local place and its active flag: made inactive, it runs no hook before it is activated.
    /// </summary>
    public static T Instantiate<T>(this T original, Transform? parent = null) where T : EngineObject =>
        Make(original, parent, null);

    /// <summary>The copy stands at a place in the world before its first hook runs.</summary>
    public static T Instantiate<T>(this T original, Vector3 position, Quaternion rotation, Transform? parent = null)
        where T : EngineObject =>
        Make(original, parent, transform => (transform.Position, transform.Rotation) = (position, rotation));

    private static T Make<T>(T original, Transform? parent, Action<Transform>? place) where T : EngineObject
    {
        if (!original.IsAlive())
            throw new ArgumentException($"There is no living {typeof(T).Name} to copy.", nameof(original));
        var copy = (T)ObjectCopier.Copy(original);
        if (copy is DataAsset asset)
            asset.OnLoaded();
        else
            (copy as SceneObject ?? ((Component)(EngineObject)copy).SceneObject).Enter(parent, place: place);
        return copy;
    }
}
