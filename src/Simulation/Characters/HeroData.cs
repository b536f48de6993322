using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A hero that players and bots play.</summary>
public unsafe class HeroData : CharacterData
{
    private const int SecondsPerMinute = 60;

    /// <summary>The hero feels enemies close by that it can't see.</summary>
    public bool HasNearSense;

    /// <summary>The abilities of slots 1 and 2.</summary>
    public AbilityDataLink[] SpecialAbilities = [];

    public override CharacterType Type() => CharacterType.Hero;

    public override CharacterSubType SubType() => CharacterSubType.None;

    public override EntityRefContainer GetSquadRef(Frame frame, Character* hero) => hero->EntityRef;

    public override Character* CreateCharacter(Frame frame, Team team)
    {
        var hero = Create(frame, team);
        if (hero == null)
            return null;
        hero->Target.IsNull = true;
        hero->AITarget.IsNull = true;
        hero->Owner = new() { IsNull = true, Ref = hero->EntityRef };
        hero->CharacterTargeting.PetTargetType = CharacterType.NonHero;
        for (var i = 0; i < CharacterAbilityStatus.SpecialAbilityLockedSize; i++)
        {
            hero->AbilityStatus.SpecialAbilityLocked[i] = true;
            hero->AbilityStatus.AbilityLevels[i + 1] = -1;
        }
        for (var i = 0; i < Character.PetsSize; i++)
            hero->Pets[i].IsNull = true;
        return hero;
    }

    public override void CharacterDeath(Frame frame, Character* hero, EntityRefCharacter killer, AbilityData? ability)
    {
        base.CharacterDeath(frame, hero, killer, ability);
        for (var i = 0; i < Character.PetsSize; i++)
        {
            var pet = frame.GetCharacter(hero->Pets[i]);
            // The pet dies without the ability, because a fatality is played on the hero alone.
            if (pet != null && !pet->CharacterStatus.IsDead)
                pet->CharacterData.CharacterDeath(frame, pet, killer, null);
        }
        hero->Target.IsNull = true;
        hero->IsAutoAttacking = false;
        hero->QueuedAbility = default;
        hero->CharacterStatus.RespawnTimer = GetRespawnTime(frame.Rules, frame.Global->GameController.GameTimer);
        hero->DynamicBody.Enabled = false;
    }

    public override void CharacterRespawned(Frame frame, Character* hero)
    {
        var place = frame.Layout.GetTeamSpawnPoint(hero->CharacterStatus.SpawnNum, hero->CharacterStatus.Team);
        hero->Transform2D = new(place.Position, place.Rotation);
        hero->AbilityStatus.BasicAbilityCooldownTimer = 0;
        for (var i = 0; i < CharacterAbilityStatus.SpecialAbilityCooldownTimersSize; i++)
            hero->AbilityStatus.SpecialAbilityCooldownTimers[i] = 0;
        hero->Target.IsNull = true;
        hero->CharacterStatus.Health = MaxHealth(frame, hero);
        base.CharacterRespawned(frame, hero);
    }

    /// <summary>Seconds that a hero waits after a death; they grow as the match goes on.</summary>
    public static FP GetRespawnTime(GameControllerData rules, FP gameTimer)
    {
        var grown = rules.RespawnTimeAddedPerMinute > 0 ? gameTimer / (SecondsPerMinute / rules.RespawnTimeAddedPerMinute) : 0;
        return FPMath.Min(rules.MaxPlayerRespawnTime, rules.StartingPlayerRespawnTime + grown);
    }

    protected override FP GetSpeed(Frame frame, Character* hero) => base.GetSpeed(frame, hero) * SpeedFactor(frame, hero);
    protected override FP GetAcceleration(Frame frame, Character* hero) => base.GetAcceleration(frame, hero) * SpeedFactor(frame, hero);
    protected override FP GetDeceleration(Frame frame, Character* hero) => base.GetDeceleration(frame, hero) * SpeedFactor(frame, hero);

    protected override FP GetMaxHealth(Frame frame, Character* hero) =>
        base.GetMaxHealth(frame, hero) * ProfileStatBoosts.Factor(ProfileStatBoosts.Of(frame, hero).HealthMod);

    private static FP SpeedFactor(Frame frame, Character* hero) => ProfileStatBoosts.Factor(ProfileStatBoosts.Of(frame, hero).SpeedMod);
}
