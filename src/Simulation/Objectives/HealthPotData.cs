namespace Thornmaw.Simulation;

/// <summary>A pot in a health camp: the first living hero to touch it takes the camp, and gets what the camp grants.</summary>
public sealed unsafe class HealthPotData : CharacterData
{
    public override CharacterType Type() => CharacterType.Objective;

    public override CharacterSubType SubType() => CharacterSubType.HealthPot;

    /// <summary>Only its camp brings a pot back; by itself it would return while the camp is still empty.</summary>
    public override bool CanRespawn() => false;

    public override Character* CreateCharacter(Frame frame, Team team)
    {
        var pot = Create(frame, team);
        if (pot == null)
            return null;
        pot->CharacterStatus.CannotBeAttacked = true;
        pot->AICharacterStatus.ObjectiveProtectorCamp.IsNull = true;
        pot->Target = new() { IsNull = true, Ref = pot->EntityRef };
        pot->Owner = pot->Target;
        pot->DynamicBody.InitKinematic(GetStatsForLevel(pot).ShapeConfig);
        pot->DynamicBody.IsTrigger = true;
        pot->DynamicBody.Layer = Layers.Objective;
        return pot;
    }

    public override void OnTriggerDynamic(Frame frame, Character* pot, Entity* other, DynamicCollisionInfo info)
    {
        var hero = Entity.CastToCharacter(other);
        if (hero != null && !hero->CharacterStatus.IsDead && hero->CharacterData is HeroData)
            CharacterDeath(frame, pot, hero->EntityRef, null);
    }

    public override void CharacterDeath(Frame frame, Character* pot, EntityRefCharacter killer, AbilityData? ability)
    {
        if (pot->CharacterStatus.IsDead || !pot->DynamicBody.Enabled)
            return;
        var camp = frame.GetCamp(pot->Owner.Ref);
        if (camp != null)
            camp->CampData.OnCampMobDeath(frame, camp, frame.GetCharacter(killer));
        base.CharacterDeath(frame, pot, killer, ability);
        pot->DynamicBody.Enabled = false;
    }

    public override EntityRefContainer GetSquadRef(Frame frame, Character* pot) => pot->EntityRef;
}
