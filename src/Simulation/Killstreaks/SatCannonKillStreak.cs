using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A cannon in orbit that strikes the chosen point a moment after its shot.</summary>
public sealed unsafe class SatCannonKillStreak : KillstreakData
{
    /// <summary>Seconds from the shot to the strike.</summary>
    public FP DamageDelay = 1;

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        Begin(killstreak, lasts: duration, firstTick: tickDuration, ammo: 1);
        killstreak->Transform3D.Position = input->killstreakInput.targetLocations.locations[0];
        AnnounceCall(frame, killstreak, default);
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        if (frame.GetCharacter(killstreak->owner) == null)
            return;
        UpdateProjectiles(frame, killstreak);
        if (!RunsOrCools(frame, killstreak))
            return;
        if (killstreak->killstreakState.tickTimer < 0)
            FireSatCannon(frame, killstreak);
        killstreak->killstreakState.tickTimer -= frame.DeltaTime;
        CountDown(frame, killstreak);
    }

    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* strike)
    {
        if (!RunOut(frame, strike))
            return;
        StrikeEnemies(frame, killstreak, data, strike, strike->Transform2D.Position, withEffects: false);
        data.AbilityDestroyed(frame, strike);
    }

    private void FireSatCannon(Frame frame, Killstreak* killstreak)
    {
        var state = &killstreak->killstreakState;
        var strike = state->ammo < 1 ? null : CreateProjectile(frame, killstreak, DamageDelay);
        if (strike == null)
            return;
        strike->Transform2D.Position = killstreak->Transform3D.Position.To2D();
        strike->Transform2D.Rotation = killstreak->Transform3D.Rotation;
        strike->AbilityResources.EndPosition = strike->Transform2D.Position;
        strike->AbilityData.AbilityAction(frame, strike, null);
        state->tickTimer = tickDuration;
        state->ammo--;
    }
}
