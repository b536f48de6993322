using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns its object for as long as something is awaited, also while the game is paused.</summary>
public sealed class Spinner : Behaviour
{
    public float DegreesPerSecond = 300;

    protected override void OnFrame() => Transform.LocalRotation = Rotations.Euler(0, 0, (float)(-Clock.UnscaledNow * DegreesPerSecond % 360));
}
