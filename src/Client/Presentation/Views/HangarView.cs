using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Takes away a roof while the player's own hero is below it.</summary>
public sealed class HangarView : Behaviour
{
    /// <summary>The part of the ground, x and z, that the roof covers.</summary>
    public Vector2 minBoundsCorner;

    public Vector2 maxBoundsCorner;
    public SceneObject? topHalf;

    private bool topHalfOn = true;

    protected override void OnFrame()
    {
        if (!LockstepGame.Running || !ViewHelper.localPlayerView.IsAlive())
            return;
        // The scenes at the beginning and end of a match show bases from outside.
        var on = CharacterView.GetLockstepGameState() is GameState.Intro or GameState.Ended
            || !GroundArea.Holds(minBoundsCorner, maxBoundsCorner, ViewHelper.localPlayerView.Transform.Position);
        if (on == topHalfOn)
            return;
        topHalfOn = on;
        topHalf?.SetActive(on);
    }
}
