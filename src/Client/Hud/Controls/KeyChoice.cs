using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets keys and sticks choose among buttons for a while. Everywhere else in a match they walk.</summary>
internal static class KeyChoice
{
    private static long _endedAt = -1;

    static KeyChoice() => GameLoop.WasReset += () => (_endedAt, PointsAtMap) = (-1, false);

    /// <summary>Until the press that chose is over, which must not do anything else.</summary>
    public static bool IsUnderWay => EventSystem.Current?.SendNavigation == true || _endedAt == Clock.FrameCount;

    /// <summary>The arrow keys move a cursor over the map.</summary>
    public static bool PointsAtMap { get; set; }

    /// <summary>Where the arrow keys push.</summary>
    public static Vector2 Arrows => new(Axis(Key.Right, Key.Left), Axis(Key.Up, Key.Down));

    public static bool TakesKeys => IsUnderWay || PointsAtMap && Arrows != Vector2.Zero;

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

    private static int Axis(Key positive, Key negative) => (Devices.KeyHeld(positive) ? 1 : 0) - (Devices.KeyHeld(negative) ? 1 : 0);
}
