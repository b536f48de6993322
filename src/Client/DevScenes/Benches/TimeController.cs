using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Holding A slows the game's clock down to a standstill, S speeds it up, D sets it right again.</summary>
public sealed class TimeController : Behaviour
{
    /// <summary>What the time scale changes by in each frame.</summary>
    public float difference = 0.01f;

    protected override void OnFrame()
    {
        if (Devices.KeyHeld(Key.A))
            Clock.Scale = MathF.Max(Clock.Scale - difference, 0);
        if (Devices.KeyHeld(Key.S))
            Clock.Scale += difference;
        if (Devices.KeyHeld(Key.D))
            Clock.Scale = 1;
    }
}
