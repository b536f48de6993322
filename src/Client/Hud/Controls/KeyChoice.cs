using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets keys and sticks choose among buttons for a while. Everywhere else in a match they walk.</summary>
internal static class KeyChoice
{
    public static bool IsUnderWay => EventSystem.Current?.SendNavigation == true;

    public static void Begin(Component? first)
    {
        if (EventSystem.Current is not { } events)
            return;
        events.SendNavigation = true;
        if (first != null)
            events.Select(first.SceneObject);
    }

    public static void End()
    {
        if (EventSystem.Current is not { } events)
            return;
        events.Select(null);
        events.SendNavigation = false;
    }
}
