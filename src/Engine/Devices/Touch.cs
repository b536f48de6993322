using System.Numerics;

namespace Thornmaw.Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

/// <summary>One finger on the screen, as it is in this frame. Positions are pixels from the bottom left.</summary>
/// <param name="IsIndirect">The finger is on a trackpad, not on the screen itself.</param>
public readonly record struct Touch(int FingerId, Vector2 Position, Vector2 Delta, TouchPhase Phase, bool IsIndirect)
{
    public bool IsOver => Phase is TouchPhase.Ended or TouchPhase.Cancelled;
}
