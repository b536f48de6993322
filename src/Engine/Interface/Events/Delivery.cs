namespace Thornmaw.Engine;

/// <summary>
/// Calls the handlers of an event on an object: all enabled components that implement its interface, in their order. One that
/// throws doesn't stop the others.
/// </summary>
public static class Delivery
{
    /// <summary>True when a handler was found and called.</summary>
    public static bool Call<T>(SceneObject? target, Action<T> call) where T : class =>
        Call(target, call, static (T handler, Action<T> action) => action(handler));

    public static bool Call<T, TData>(SceneObject? target, TData data, Action<T, TData> call) where T : class
    {
        if (!target.IsAlive())
            return false;
        var called = false;
        for (var i = 0; i < target.Components.Count; i++)
        {
            if (target.Components[i] is not T handler || target.Components[i] is Behaviour { IsActiveAndEnabled: false })
                continue;
            called = true;
            try
            {
                call(handler, data);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, target);
            }
        }
        return called;
    }

    /// <summary>Calls the nearest object at or above this one that can take the event, and returns it.</summary>
    public static SceneObject? CallUpwards<T, TData>(SceneObject? start, TData data, Action<T, TData> call) where T : class
    {
        var target = FindUpwards<T>(start);
        Call(target, data, call);
        return target;
    }

    public static SceneObject? FindUpwards<T>(SceneObject? start) where T : class
    {
        for (var node = start.OrNothing()?.Transform; node is not null; node = node.Parent)
            if (CanTake<T>(node.SceneObject))
                return node.SceneObject;
        return null;
    }

    public static bool CanTake<T>(SceneObject target) where T : class
    {
        for (var i = 0; i < target.Components.Count; i++)
            if (target.Components[i] is T && target.Components[i] is not Behaviour { IsActiveAndEnabled: false })
                return true;
        return false;
    }
}
