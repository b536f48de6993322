using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows what is left of a team's nexus.</summary>
public sealed unsafe class NexusUISliderHandler : Behaviour
{
    private const float EasingPerSecond = 4;

    /// <summary>The bar stops when it is this close to the true health, so that the HUD isn't drawn anew for ever.</summary>
    private const float Unnoticeable = 0.0005f;

    /// <summary>The team whose nexus is shown. A scene can't name the nexus's view, which is spawned during the match.</summary>
    public Team team;

    public ProgressBar uiBar = null!;

    protected override void OnLateFrame()
    {
        if (CharacterView.GetLockstepGameState() is not (GameState.Running or GameState.Ended))
            return;
        var frame = LockstepGame.Frame!;
        ref readonly var objectives = ref frame.Global->ObjectiveController;
        var nexus = frame.GetCharacter((team == Team.Blue ? objectives.BlueNexus : objectives.RedNexus).Ref);
        var target = nexus == null || nexus->CharacterStatus.IsDead
            ? 0
            : nexus->CharacterStatus.Health.AsFloat / nexus->CharacterData.GetStatsForLevel(nexus).MaxHealth.AsFloat;
        if (MathF.Abs(target - uiBar.Value) > Unnoticeable)
            uiBar.Value = float.Lerp(uiBar.Value, target, Math.Clamp(EasingPerSecond * Clock.SmoothFrameTime, 0, 1));
    }
}
