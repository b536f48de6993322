using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Takes away a roof while the player's own hero is below or behind it.</summary>
public sealed class HangarView : Behaviour
{
    private const float FadeTime = 0.35f;

    /// <summary>The part of the ground, x and z, that the roof hides.</summary>
    public Vector2 minBoundsCorner;

    public Vector2 maxBoundsCorner;
    public SceneObject? topHalf;

    private readonly List<MeshRenderer> _surfaces = [];
    private bool topHalfOn = true;
    private float _opacity = 1;

    protected override void OnCreated() => topHalf?.GetComponentsInChildren(_surfaces, includeInactive: true);

    protected override void OnFrame()
    {
        // The scenes at the beginning and end of a match show bases from outside.
        if (LockstepGame.Running && ViewHelper.localPlayerView.IsAlive())
        {
            topHalfOn = CharacterView.GetLockstepGameState() is GameState.Intro or GameState.Ended
                || !GroundArea.Holds(minBoundsCorner, maxBoundsCorner, ViewHelper.localPlayerView.Transform.Position);
        }
        var opacity = Blend.MoveTowards(_opacity, topHalfOn ? 1 : 0, Clock.FrameTime / FadeTime);
        if (opacity == _opacity)
            return;
        _opacity = opacity;
        topHalf?.SetActive(opacity > 0);
        foreach (var surface in _surfaces)
            surface.Material.Color = surface.Material.Color.WithAlpha(opacity);
    }
}
