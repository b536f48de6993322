using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets keys and sticks choose among buttons for a while. Otherwise they steer the hero during a match.</summary>
internal static class KeyChoice
{
    private static long _endedAt = -1;

    static KeyChoice() => GameLoop.WasReset += () => (_endedAt, PointsAtMap) = (-1, false);

    /// <summary>Still true in the frame in which the choice ends, so that the press that chose does nothing else.</summary>
    public static bool IsUnderWay => EventSystem.Current?.SendNavigation == true || _endedAt == Clock.FrameCount;

    /// <summary>The arrow keys move a cursor over the map.</summary>
    public static bool PointsAtMap { get; set; }

    /// <summary>The direction of the arrow keys that are held.</summary>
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
