using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>
/// Up to three shells that come down around the chosen point and burn there. The owner's team sees enemies near it.
/// </summary>
public sealed unsafe class MortarKillStreak : KillstreakData
{
    /// <summary>Seconds for which a landed shell burns.</summary>
    private const int BurnDuration = 2;

    /// <summary>Close enough to the end of its flight to count as landed.</summary>
    private static readonly FP Touchdown = FP.FromRaw(655);

    /// <summary>Seconds before the first shell.</summary>
    public FP mortarDelay;
    public int mortarAmmo = 3;

    /// <summary>Seconds that a shell flies.</summary>
    public FP flightTime = 3;

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        var shells = FPExtensions.Clamp(mortarAmmo, 1, KillstreakLocations.locationsSize);
        Begin(killstreak, lasts: duration, firstTick: mortarDelay, ammo: shells);

        var centre = input->killstreakInput.targetLocations.locations[0];
        killstreak->Transform3D.Position = centre;
        killstreak->Transform3D.Rotation = 0;
        var impacts = new KillstreakLocations();
        for (var i = 0; i < shells; i++)
        {
            var angle = frame.RNG->Next(0, 360 * FP.Deg2Rad);
            var distance = frame.RNG->Next(0, radius);
            impacts.locations[i] = centre + new FPVector3(FPMath.Sin(angle), 0, FPMath.Cos(angle)) * distance;
        }
        killstreak->killstreakState.locations = impacts;
        AnnounceCall(frame, killstreak, new() { targetLocations = impacts, locationsCount = shells });
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        if (frame.GetCharacter(killstreak->owner) == null)
            return;
        UpdateProjectiles(frame, killstreak);
        if (!RunsOrCools(frame, killstreak))
            return;
        var state = &killstreak->killstreakState;
        if (state->ammo >= 1)
        {
            if (state->tickTimer <= 0 && FireShell(frame, killstreak))
                state->tickTimer = tickDuration;
            state->tickTimer -= frame.DeltaTime;
        }
        RevealEnemies(frame, killstreak, killstreak->Transform3D.Position.To2D(), radius);
        CountDown(frame, killstreak);
    }

    /// <summary>A shell stays high over the centre until its last second, then comes in to its point.</summary>
    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* shell)
    {
        var resources = &shell->AbilityResources;
        resources->Timer -= frame.DeltaTime;
        if (resources->Timer < -BurnDuration)
        {
            data.AbilityDestroyed(frame, shell);
            return;
        }
        if (resources->Timer >= Touchdown)
        {
            shell->Transform2D.Position = FPVector2.Lerp(resources->EndPosition, killstreak->Transform3D.Position.To2D(), resources->Timer);
            return;
        }
        shell->Transform2D.Position = resources->EndPosition;
        StrikeEnemies(frame, killstreak, data, shell, resources->EndPosition, withEffects: true);
    }

    private bool FireShell(Frame frame, Killstreak* killstreak)
    {
        var shell = CreateProjectile(frame, killstreak, flightTime);
        if (shell == null)
            return false;
        var state = &killstreak->killstreakState;
        var shells = FPExtensions.Clamp(mortarAmmo, 1, KillstreakLocations.locationsSize);
        shell->Transform2D.Position = killstreak->Transform3D.Position.To2D();
        shell->Transform2D.Rotation = killstreak->Transform3D.Rotation;
        shell->AbilityResources.EndPosition = state->locations.locations[shells - state->ammo].To2D();
        shell->AbilityData.AbilityAction(frame, shell, null);
        state->ammo--;
        return true;
    }
}
