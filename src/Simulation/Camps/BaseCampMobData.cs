using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A mob of a camp: its death counts towards the camp's capture, and it comes back with the camp.</summary>
public abstract unsafe class BaseCampMobData : CharacterData
{
    public override CharacterType Type() => CharacterType.NonHero;

    public override CharacterSubType SubType() => CharacterSubType.CampMob;

    /// <summary>The camp brings its mobs back all together.</summary>
    public sealed override bool CanRespawn() => false;

    public override Character* CreateCharacter(Frame frame, Team team) => CreateMob(frame, Team.None, Layers.Mob);

    public override void CharacterDeath(Frame frame, Character* mob, EntityRefCharacter killer, AbilityData? ability)
    {
        if (mob->CharacterStatus.IsDead)
            return;
        // The camp's capture is handled before the death: what it grants and reports belongs to the hit that killed the last mob.
        var camp = frame.GetCamp(mob->Owner);
        if (camp != null)
            camp->CampData.OnCampMobDeath(frame, camp, frame.GetCharacter(killer));
        base.CharacterDeath(frame, mob, killer, ability);
        mob->DynamicBody.Enabled = false;
    }

    public override void CharacterRespawned(Frame frame, Character* mob)
    {
        mob->Transform2D.Position = mob->AICharacterStatus.SpawnLocation;
        mob->CharacterStatus.Health = MaxHealth(frame, mob);
        mob->Target.IsNull = true;
        mob->AITarget.IsNull = true;
        mob->AICharacterStatus.LastDamaged.IsNull = true;
        base.CharacterRespawned(frame, mob);
    }

    public override void CharacterDamaged(
        Frame frame, Character* mob, EntityRefCharacter sender, FP value, AbilityData? ability, bool ignoreArmor)
    {
        var camp = value > 0 ? frame.GetCamp(mob->Owner) : null;
        if (camp != null)
            camp->CampData.SetLastAttacked(frame, camp, sender);
        base.CharacterDamaged(frame, mob, sender, value, ability, ignoreArmor);
    }

    public override EntityRefContainer GetSquadRef(Frame frame, Character* mob) => mob->Owner;

    protected Character* CreateMob(Frame frame, Team team, int layer)
    {
        var mob = CreateFighter(frame, team, layer);
        if (mob != null)
            mob->CharacterTargeting.TargetType = CharacterType.NonHero;
        return mob;
    }
}
