using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Anchor presets: the corner, edge or area of the parent that a rectangle is anchored to.</summary>
public enum Pin
{
    Custom,
    Center,
    Left,
    Right,
    Top,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight,

    /// <summary>As large as the parent.</summary>
    Fill,

    /// <summary>As wide as the parent, at its top.</summary>
    FillTop,
    FillBottom,

    /// <summary>As wide as the parent, half way up.</summary>
    FillMiddle,

    /// <summary>As high as the parent, at its left.</summary>
    FillLeft,
    FillRight,
    FillCenter,
}

internal static class Pins
{
    /// <summary>Lower left anchor, upper right anchor and pivot.</summary>
    public static (Vector2 Min, Vector2 Max, Vector2 Pivot) Of(Pin pin) => pin switch
    {
        Pin.Left => At(0, 0.5f),
        Pin.Right => At(1, 0.5f),
        Pin.Top => At(0.5f, 1),
        Pin.Bottom => At(0.5f, 0),
        Pin.TopLeft => At(0, 1),
        Pin.TopRight => At(1, 1),
        Pin.BottomLeft => At(0, 0),
        Pin.BottomRight => At(1, 0),
        Pin.Fill => (Vector2.Zero, Vector2.One, new(0.5f, 0.5f)),
        Pin.FillTop => Wide(1),
        Pin.FillBottom => Wide(0),
        Pin.FillMiddle => Wide(0.5f),
        Pin.FillLeft => High(0),
        Pin.FillRight => High(1),
        Pin.FillCenter => High(0.5f),
        _ => At(0.5f, 0.5f),
    };

    private static (Vector2 Min, Vector2 Max, Vector2 Pivot) At(float x, float y) => (new(x, y), new(x, y), new(x, y));

    private static (Vector2 Min, Vector2 Max, Vector2 Pivot) Wide(float y) => (new(0, y), new(1, y), new(0.5f, y));

    private static (Vector2 Min, Vector2 Max, Vector2 Pivot) High(float x) => (new(x, 0), new(x, 1), new(x, 0.5f));
}
