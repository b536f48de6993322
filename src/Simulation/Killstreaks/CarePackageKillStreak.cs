using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A drone that brings a package to the place where its owner called it. Heroes of both teams can use what is in it.</summary>
public sealed unsafe class CarePackageKillStreak : KillstreakData
{
    private const int Carried = 1;
    private const int Falling = 0;
    private const int Landed = -1;

    /// <summary>So near to the ground that the package counts as landed.</summary>
    private static readonly FP Touchdown = FP.One / 128;

    public FP height = 50;
    public FP droneSpeed = 25;

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        Begin(killstreak, lasts: duration, firstTick: 0, ammo: Carried);

        var owner = frame.GetCharacter(killstreak->owner);
        var place = owner->Transform2D.Position;
        var start = ApproachFrom(frame, owner);
        var back = -start.Normalized;
        killstreak->Transform3D.Position = (place + start).To3D(height);
        killstreak->Transform3D.Rotation = back.ToYAngle();
        var locations = &killstreak->killstreakState.locations.locations;
        (*locations)[0] = place.To3D(0);
        (*locations)[1] = back.To3D(0);
        (*locations)[2] = killstreak->Transform3D.Position;
        AnnounceCall(frame, killstreak, new() { targetLocations = new(place.To3D(0)) });
        SpawnPackage(frame, killstreak, place);
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        UpdateProjectiles(frame, killstreak);
        if (frame.GetCharacter(killstreak->owner) == null || !RunsOrCools(frame, killstreak))
            return;
        var state = &killstreak->killstreakState;
        var position = killstreak->Transform3D.Position + state->locations.locations[1] * (droneSpeed * frame.DeltaTime);
        killstreak->Transform3D.Position = position;
        if (state->ammo == Carried
            && FPVector2.DistanceSquared(state->locations.locations[0].To2D(), position.To2D()) < radius * radius)
        {
            state->ammo = Falling;
            state->locations.locations[2] = position;
        }
        CountDown(frame, killstreak);
    }

    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* package)
    {
        var state = &killstreak->killstreakState;
        if (state->ammo == Carried)
        {
            package->Transform3D.Position = killstreak->Transform3D.Position;
            if (!state->active)
                data.AbilityDestroyed(frame, package);
            return;
        }

        package->AbilityResources.Timer -= frame.DeltaTime * data.Speed;
        var fall = FPMath.Clamp01(package->AbilityResources.Timer);
        var ground = state->locations.locations[0];
        if (fall >= Touchdown)
        {
            package->Transform3D.Position = OnTheWayDown(ground, state->locations.locations[2], fall);
            return;
        }
        package->Transform3D.Position = ground;
        state->ammo = Landed;
        data.AbilityDestroyed(frame, package);
        Open(frame, killstreak, data, package, ground.To2D());
    }

    /// <summary>A curve from the place of the release (1) over the point high above the ground to the ground (0).</summary>
    private FPVector3 OnTheWayDown(FPVector3 ground, FPVector3 release, FP fall)
    {
        var above = ground + new FPVector3(0, height, 0);
        var share = fall * fall;
        var upper = above * (1 - share) + release * share;
        var lower = ground * (1 - share) + above * share;
        return lower * (1 - fall) + upper * fall;
    }

    private void Open(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* package, FPVector2 place)
    {
        var damage = data.GetStatsForLevel(0).Damage;
        var reach = data.effectRadius * data.effectRadius;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var hero = characters.Current;
            if (hero->CharacterData is not HeroData
                || hero->CharacterStatus.IsDead
                || hero->CharacterStatus.CannotBeAttacked
                || FPVector2.DistanceSquared(hero->Transform2D.Position, place) > reach)
                continue;
            hero->CharacterData.CharacterDamaged(frame, hero, killstreak->owner, damage, data, ignoreArmor: false);
            ApplyStatusEffects(frame, killstreak, hero, package);
        }
        data.AbilityHit(frame, package->EntityRef, EntityRef.None);
    }

    private void SpawnPackage(Frame frame, Killstreak* killstreak, FPVector2 place)
    {
        var package = CreateProjectile(frame, killstreak, 1);
        if (package == null)
            return;
        package->Transform3D = killstreak->Transform3D;
        package->AbilityResources.EndPosition = place;
        package->AbilityData.AbilityAction(frame, package, null);
    }
}
