using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A drone that hunts one enemy hero and drops a guided bomb on it. The roofs of both bases stop the bomb.</summary>
public sealed unsafe class HunterKillStreak : KillstreakData
{
    /// <summary>Seconds after which a bomb that hits nobody is removed.</summary>
    private const int BombLife = 10;

    /// <summary>The squared distance at which the drone is calmest. Nearer or farther, it is faster and turns harder.</summary>
    private const int CalmDistance = 400;

    /// <summary>The squared distance from its target at which the drone has left the map, wherever that target stands.</summary>
    private const int SquaredWayOut = 130 * 130;

    public FP droneSpeed = 25;
    public FP YawDegreesPerSecond = 45;
    public FP height = 50;

    /// <summary>How high over a base's heal zone its roof stops the bomb.</summary>
    public FP shelterHeight = 16;
    public FP E = FP.FromRaw(178145);

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        var target = frame.GetCharacter(input->killstreakInput.target);
        if (!IsCalled(frame, killstreak, input) || !IsEnemyHero(frame, killstreak, target))
            return;
        Begin(killstreak, lasts: duration, firstTick: tickDuration, ammo: 1);
        killstreak->killstreakState.target = target->EntityRef;

        var position = target->Transform2D.Position;
        var start = ApproachFrom(frame, target);
        killstreak->Transform3D.Position = start.To3D(height);
        killstreak->Transform3D.Rotation = (position - start).ToYAngle();
        AnnounceCall(frame, killstreak, new() { target = target->EntityRef });
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        UpdateProjectiles(frame, killstreak);
        if (frame.GetCharacter(killstreak->owner) == null || !RunsOrCools(frame, killstreak))
            return;
        var state = &killstreak->killstreakState;
        state->tickTimer -= frame.DeltaTime;
        var target = frame.GetCharacter(state->target);
        if (target == null)
        {
            SimulationLog.Warning("Hunter Missile's Target is null, self destructing");
            Destroy(frame, killstreak);
            return;
        }

        var transform = &killstreak->Transform3D;
        var aim = target->Transform2D.Position.To3D(height);
        var distance = FPVector3.DistanceSquared(transform->Position, aim);
        if (state->ammo > 0 && distance < radius * radius && state->tickTimer < 0)
            DropGuidedBomb(frame, killstreak, target);
        if (state->ammo > 0)
            RotateTowardsTarget(frame, transform, aim, distance);
        // After its bomb, the drone flies on, ever faster. It stops where nobody sees it, before its position overflows.
        if (state->ammo > 0 || distance < SquaredWayOut)
            transform->Position += transform->Rotation.YAngleToFPVector3() * (GetFlightSpeed(distance) * frame.DeltaTime);
        CountDown(frame, killstreak);
    }

    /// <summary>The bomb follows its victim until it strikes, is stopped by a roof, or has flown too long.</summary>
    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* bomb)
    {
        var isSpent = RunOut(frame, bomb);
        var victim = frame.GetCharacter(bomb->Target);
        if (victim == null || isSpent)
        {
            data.AbilityDestroyed(frame, bomb);
            return;
        }

        var hasArrived = data.OnMoveTo3D(frame, bomb, victim->Transform2D.Position.To3D(0));
        var isSheltered = bomb->Transform3D.Position.Y <= shelterHeight && InShelter(frame, bomb->Transform3D.Position.To2D());
        if (isSheltered)
            bomb->Transform3D.Position.Y = shelterHeight;
        else if (!hasArrived)
            return;

        // The bomb is removed in the next tick, so that the client sees where it ended.
        bomb->AbilityResources.Timer = 0;
        if (isSheltered || victim->CharacterStatus.IsDead)
        {
            data.AbilityHit(frame, bomb->EntityRef, EntityRef.None);
            return;
        }
        victim->CharacterData.CharacterDamaged(
            frame, victim, killstreak->owner, data.GetStatsForLevel(bomb).Damage, data, ignoreArmor: true);
        data.AbilityHit(frame, bomb->EntityRef, victim->EntityRef);
        ApplyStatusEffects(frame, killstreak, victim, bomb);
    }

    internal FP GetFlightSpeed(FP squaredDistance) => droneSpeed + squaredDistance / 75 + 5 * Unrest(squaredDistance);

    /// <summary>Checks the target, because a modified client could name any character, even a nexus.</summary>
    private static bool IsEnemyHero(Frame frame, Killstreak* killstreak, Character* target) =>
        target != null && target->CharacterData is HeroData && target->CharacterStatus.Team != TeamOf(frame, killstreak);

    private static FP Unrest(FP squaredDistance) => FPMath.Clamp01(FPMath.Abs(squaredDistance - CalmDistance) / 150);

    private void RotateTowardsTarget(Frame frame, Transform3D* transform, FPVector3 aim, FP squaredDistance)
    {
        // Close to its target the drone flies straight, or it would circle for ever.
        if (squaredDistance < radius * radius)
            return;
        var current = transform->Rotation.YAngleToFPQuaternion();
        var desired = FPQuaternion.LookRotation(aim - transform->Position, FPVector3.Up);
        var step = YawDegreesPerSecond * (1 + Unrest(squaredDistance)) * frame.DeltaTime;
        transform->Rotation = (FPQuaternion.RotateTowards(current, desired, step) * FPVector3.Forward).ToYAngle();
    }

    private void DropGuidedBomb(Frame frame, Killstreak* killstreak, Character* target)
    {
        var bomb = CreateProjectile(frame, killstreak, BombLife);
        if (bomb == null)
            return;
        bomb->Target = target->EntityRef;
        bomb->Transform3D = killstreak->Transform3D;
        bomb->AbilityResources.EndPosition = target->Transform2D.Position;
        bomb->AbilityData.AbilityAction(frame, bomb, null);
        killstreak->killstreakState.ammo--;
    }

    private static bool InShelter(Frame frame, FPVector2 position) =>
        InZone(position, frame.Layout.BlueHealZone) || InZone(position, frame.Layout.RedHealZone);

    /// <summary>A roof reaches twice as far as the heal zone under it.</summary>
    private static bool InZone(FPVector2 position, in ZoneData zone) =>
        zone.Shape != null
        && FPMath.Abs(position.X - zone.Position.X) <= zone.Shape.BoxExtents.X
        && FPMath.Abs(position.Y - zone.Position.Y) <= zone.Shape.BoxExtents.Y;
}
