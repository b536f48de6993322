using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Told when the window on whose root object it sits is shown.</summary>
public interface IOnShow
{
    void OnShowWindow();
}

/// <summary>Told when the window on whose root object it sits is hidden.</summary>
public interface IOnHide
{
    void OnHideWindow();
}

internal static class WindowHandlers
{
    /// <summary>Calls all enabled components that have this handler. An exception in one doesn't stop the others.</summary>
    public static void Tell<T>(this SceneObject window, Action<T> call) where T : class
    {
        foreach (var handler in window.GetComponents<T>())
        {
            if (handler is Behaviour { Enabled: false })
                continue;
            try
            {
                call(handler);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, handler);
            }
        }
    }
}
