using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>
/// A killstreak: how it charges, when it can be called, and how it ends. What it does while it runs is the business of
/// each kind.
/// </summary>
[AssetRef, AssetLink]
public abstract unsafe partial class KillstreakData : AssetObject
{
    /// <summary>Tags by which other killstreaks find this one, as anti-air does with its targets.</summary>
    public string[]? killstreakTags;

    /// <summary>The charge at which the killstreak can be called.</summary>
    public FP requirement;
    public KillstreakChargeWeight incrementWeights;
    public FP radius;
    public FP sightRange;

    /// <summary>Seconds that a call lasts.</summary>
    public FP duration;
    public FP cooldownDuration;

    /// <summary>Seconds between shots or drops.</summary>
    public FP tickDuration;
    public string killstreakPrefab = "";
    public KillstreakAbilityDataLink m_projectileLink;

    /// <summary>Puts the killstreak into its idle state. Owner and shots left stay as they are.</summary>
    public virtual void Initialize(Frame frame, Killstreak* killstreak)
    {
        killstreak->killstreakBehaviour = this;
        killstreak->killstreakState = new() { ammo = killstreak->killstreakState.ammo };
        killstreak->Transform3D = new() { use3D = true };
        killstreak->Prefab = frame.FindPrefab(killstreakPrefab);
    }

    public virtual void Reset(Frame frame, Killstreak* killstreak)
    {
        ResetProjectiles(frame, killstreak);
        Expire(frame, killstreak);
        Initialize(frame, killstreak);
    }

    /// <summary>Adds to the meter and announces it. What happens while the killstreak runs doesn't count.</summary>
    public virtual void ChargeKillstreak(Frame frame, Killstreak* killstreak, KillstreakChargeData charge)
    {
        var state = &killstreak->killstreakState;
        if (state->active)
        {
            state->chargeMeter = 0;
            AnnounceMeter(frame, killstreak, default);
            return;
        }

        state->chargeMeter = state->chargeMeter == requirement
            ? requirement
            : FPExtensions.MoveTowards(state->chargeMeter, requirement, incrementWeights.GetTotalChargeValue(charge));
        AnnounceMeter(frame, killstreak, ReadMeter(frame, killstreak));
    }

    public KillstreakChargeEventData ReadMeter(Frame frame, Killstreak* killstreak) => new()
    {
        isCharged = IsActivatible(frame, killstreak, false),
        MeterValue = killstreak->killstreakState.chargeMeter,
        normalizedMeterValue = requirement <= 0 ? 1 : killstreak->killstreakState.chargeMeter / requirement,
    };

    /// <param name="log">Whether to log why the killstreak can't be called.</param>
    public virtual bool IsActivatible(Frame frame, Killstreak* killstreak, bool log)
    {
        var state = &killstreak->killstreakState;
        var missing = requirement - state->chargeMeter;
        if (!state->active && missing <= 0 && state->cooldownTimer <= 0)
            return true;

        if (log && state->active)
            SimulationLog.Info("killstreak is not IsActivatible. reason: already active");
        else if (log && missing > 0)
            SimulationLog.Info(
                $"killstreak is not IsActivatible. reason: charge meter {requirement} - {state->chargeMeter} = {missing} > FP.Epsilion {FP.Epsilon}");
        else if (log)
            SimulationLog.Info("killstreak is not IsActivatible. reason: cooldown");
        return false;
    }

    /// <summary>Calls the killstreak when its living, human owner asks for it and it is ready.</summary>
    public abstract void ProcessInput(Frame frame, Killstreak* killstreak, Input* input);

    /// <summary>Advances the killstreak by one tick, called or not.</summary>
    public abstract void OnUpdate(Frame frame, Killstreak* killstreak);

    /// <summary>Ends a running killstreak before its time: it was shot down or lost its target.</summary>
    public virtual void Destroy(Frame frame, Killstreak* killstreak) => End(frame, killstreak, hasExpired: false);

    /// <summary>Ends a running killstreak whose time or work is over.</summary>
    public virtual void Expire(Frame frame, Killstreak* killstreak) => End(frame, killstreak, hasExpired: true);

    public virtual void ResetProjectiles(Frame frame, Killstreak* killstreak)
    {
        var abilities = frame.GetAllAbilities();
        while (abilities.Next())
        {
            if (IsProjectileOf(killstreak, abilities.Current))
                frame.DestroyAbility(abilities.Current);
        }
    }

    public bool ContainsTag(string? tag)
    {
        if (killstreakTags is not { Length: > 0 })
            return false;
        return string.IsNullOrEmpty(tag) || Array.IndexOf(killstreakTags, tag) >= 0;
    }
}
