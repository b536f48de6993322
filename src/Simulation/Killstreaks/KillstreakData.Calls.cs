using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// What all kinds of killstreaks share: being called, cooling down, and the projectiles that they drop or fire.
public abstract unsafe partial class KillstreakData
{
    /// <summary>Leaves an ability's effects on a character that a projectile struck; friend and foe are told apart by the owner's team.</summary>
    public void ApplyStatusEffects(Frame frame, Killstreak* killstreak, Character* target, Ability* killstreakAbility)
    {
        var owner = frame.GetCharacter(killstreak->owner);
        if (owner == null)
            return;
        var data = killstreakAbility->AbilityData;
        var isFriend = target->CharacterStatus.Team == owner->CharacterStatus.Team;
        foreach (var effect in data.GetStatsForLevel(killstreakAbility).OnHitEffects)
        {
            if (effect.IsFriendly == isFriend)
                effect.ApplyTo(frame, target, owner->EntityRef, data);
        }
    }

    /// <summary>The owner holds the button, and the killstreak is ready.</summary>
    protected bool IsCalled(Frame frame, Killstreak* killstreak, Input* input, bool log = false) =>
        input->killstreakInput.KillstreakButton.IsDown
        && IsActivatible(frame, killstreak, log)
        && frame.GetCharacter(killstreak->owner) != null;

    /// <summary>Starts a call: the meter is spent, and the cooldown waits until the call is over.</summary>
    protected void Begin(Killstreak* killstreak, FP lasts, FP firstTick, int ammo)
    {
        var state = &killstreak->killstreakState;
        state->active = true;
        state->chargeMeter = 0;
        state->cooldownTimer = cooldownDuration;
        state->durationTimer = lasts;
        state->tickTimer = firstTick;
        state->ammo = ammo;
    }

    protected static void AnnounceCall(Frame frame, Killstreak* killstreak, in KillstreakSpawnedEventData call)
    {
        frame.Events.KillstreakSpawnedEvent(killstreak->owner, killstreak->EntityRef, call);
        AnnounceMeter(frame, killstreak, default);
    }

    /// <summary>True while the killstreak runs. Otherwise its cooldown goes on.</summary>
    protected bool RunsOrCools(Frame frame, Killstreak* killstreak)
    {
        var state = &killstreak->killstreakState;
        if (state->active)
            return true;
        if (state->cooldownTimer > 0)
        {
            state->cooldownTimer = FPExtensions.MoveTowards(state->cooldownTimer, 0, frame.DeltaTime);
            ChargeKillstreak(frame, killstreak, default);
        }
        return false;
    }

    /// <summary>Lets a running killstreak expire when its time is over.</summary>
    protected void CountDown(Frame frame, Killstreak* killstreak)
    {
        killstreak->killstreakState.durationTimer -= frame.DeltaTime;
        if (killstreak->killstreakState.durationTimer <= 0)
            Expire(frame, killstreak);
    }

    /// <summary>The way from a character to where its team's drones come from: beyond its sight, towards its own corner of the map.</summary>
    protected static FPVector2 ApproachFrom(Frame frame, Character* character)
    {
        var corner = frame.Map.WorldOffset;
        corner += character->CharacterStatus.Team switch
        {
            Team.Red => new FPVector2(frame.Map.WorldExtent, frame.Map.WorldExtent),
            Team.Blue => new FPVector2(-frame.Map.WorldExtent, frame.Map.WorldExtent),
            _ => -corner,
        };
        var sight = character->CharacterData.GetStatsForLevel(character).ViewRange;
        return (corner - character->Transform2D.Position).Normalized * (3 * sight);
    }

    /// <summary>Counts a projectile's time down and tells whether it is over.</summary>
    protected static bool RunOut(Frame frame, Ability* projectile)
    {
        var timer = &projectile->AbilityResources.Timer;
        *timer = FPExtensions.MoveTowards(*timer, 0, frame.DeltaTime);
        return *timer <= 0;
    }

    /// <summary>
    /// Creates a projectile. The caller then places it and triggers it with <see cref="AbilityData.AbilityAction"/>.
    /// Null when the killstreak has no projectile or there is no room.
    /// </summary>
    protected Ability* CreateProjectile(Frame frame, Killstreak* killstreak, FP timer)
    {
        var data = m_projectileLink.Instance;
        var projectile = data == null ? null : frame.CreateAbility();
        if (projectile == null)
            return null;
        projectile->Sender = killstreak->EntityRef;
        projectile->AbilityData = data!;
        projectile->Prefab = frame.FindPrefab(data!.PrefabName);
        projectile->Target.IsNull = true;
        projectile->AbilityResources.Timer = timer;
        return projectile;
    }

    /// <summary>Advances everything that this killstreak has dropped or fired, also after its call is over.</summary>
    protected void UpdateProjectiles(Frame frame, Killstreak* killstreak)
    {
        if (m_projectileLink.Instance is not { } data)
            return;
        var abilities = frame.GetAllAbilities();
        while (abilities.Next())
        {
            if (IsProjectileOf(killstreak, abilities.Current))
                UpdateProjectile(frame, killstreak, data, abilities.Current);
        }
    }

    protected virtual void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* projectile)
    {
    }

    /// <summary>Damages every enemy of the owner within the blast.</summary>
    protected void StrikeEnemies(
        Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* projectile, FPVector2 centre, bool withEffects)
    {
        data.AbilityHit(frame, projectile->EntityRef, EntityRef.None);
        var team = TeamOf(frame, killstreak);
        var reach = data.effectRadius * data.effectRadius;
        var damage = data.GetStatsForLevel(0).Damage;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.IsDead
                || character->CharacterStatus.Team == team
                || character->CharacterStatus.CannotBeAttacked
                || FPVector2.DistanceSquared(character->Transform2D.Position, centre) > reach)
                continue;
            character->CharacterData.CharacterDamaged(frame, character, killstreak->owner, damage, data, ignoreArmor: false);
            if (withEffects)
                ApplyStatusEffects(frame, killstreak, character, projectile);
        }
    }

    /// <summary>Shows enemies to the owner's team, all of them or those around a point.</summary>
    protected static void RevealEnemies(Frame frame, Killstreak* killstreak, FPVector2 centre, FP? reach)
    {
        var team = TeamOf(frame, killstreak);
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.IsDead
                || character->CharacterStatus.Team == team
                || (reach is { } r && FPVector2.DistanceSquared(character->Transform2D.Position, centre) > r * r))
                continue;
            character->VisionStatus.ShowTo(team);
        }
    }

    protected static Team TeamOf(Frame frame, Killstreak* killstreak)
    {
        var owner = frame.GetCharacter(killstreak->owner);
        return owner == null ? Team.None : owner->CharacterStatus.Team;
    }

    private static bool IsProjectileOf(Killstreak* killstreak, Ability* ability) =>
        ability->Sender == killstreak->EntityRef && ability->AbilityData.Type() == AbilityType.Killstreak;

    private static void AnnounceMeter(Frame frame, Killstreak* killstreak, KillstreakChargeEventData meter) =>
        frame.Events.KillstreakChargeEvent(killstreak->owner, killstreak->EntityRef, meter);

    private void End(Frame frame, Killstreak* killstreak, bool hasExpired)
    {
        var state = &killstreak->killstreakState;
        if (!state->active)
            return;
        state->active = false;
        state->chargeMeter = 0;
        state->cooldownTimer = cooldownDuration;
        state->durationTimer = 0;
        state->tickTimer = 0;
        frame.Events.KillstreakDestroyedEvent(killstreak->owner, killstreak->EntityRef, new() { hasExpired = hasExpired });
    }
}
