using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets keys and sticks choose among buttons for a while. Everywhere else in a match they walk.</summary>
internal static class KeyChoice
{
    private static long _endedAt = -1;

    static KeyChoice() => GameLoop.WasReset += () => _endedAt = -1;

    /// <summary>Until the press that chose is over, which must not do anything else.</summary>
    public static bool IsUnderWay => EventSystem.Current?.SendNavigation == true || _endedAt == Clock.FrameCount;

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
        if (events.SendNavigation)
            _endedAt = Clock.FrameCount;
        events.Select(null);
        events.SendNavigation = false;
    }
}
