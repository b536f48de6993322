using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows what is left of a team's nexus.</summary>
public sealed unsafe class NexusUISliderHandler : Behaviour
{
    private const float EasingPerSecond = 4;

    /// <summary>Closer than this the bar rests, so that the HUD isn't drawn anew for ever.</summary>
    private const float Unnoticeable = 0.0005f;

    /// <summary>Whose nexus. Its view is spawned during the match, so a scene can't refer to it.</summary>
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
