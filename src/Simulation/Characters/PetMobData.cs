using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A creature that follows a hero and fights beside it.</summary>
public sealed unsafe class PetMobData : CharacterData
{
    /// <summary>How far the pet strays from its hero.</summary>
    public FP MaxRange;

    /// <summary>The damage of a hit on a structure, whose armour would stop nearly all of the pet's normal damage.</summary>
    public FP StructureDamage;

    public override CharacterType Type() => CharacterType.NonHero;

    public override CharacterSubType SubType() => CharacterSubType.PetMob;

    public override bool CanRespawn() => false;

    public override Character* GetOwner(Frame frame, Character* pet) => frame.GetCharacter(pet->Owner);

    public override EntityRefContainer GetSquadRef(Frame frame, Character* pet) => pet->Owner;

    public override Character* CreateCharacter(Frame frame, Team team)
    {
        var pet = Create(frame, team);
        if (pet == null)
            return null;
        pet->AICharacterStatus.IsAI = true;
        pet->AITarget.IsNull = true;
        CharacterSystem.AssignCharacterTeamLayer(pet);
        return pet;
    }

    public override void CharacterDeath(Frame frame, Character* pet, EntityRefCharacter killer, AbilityData? ability)
    {
        base.CharacterDeath(frame, pet, killer, ability);
        pet->DynamicBody.Enabled = false;
    }

    public override void CharacterRespawned(Frame frame, Character* pet)
    {
        pet->CharacterStatus.Health = MaxHealth(frame, pet);
        base.CharacterRespawned(frame, pet);
    }

    // A pet is at least as fast as its hero, so that it can keep up.
    protected override FP GetSpeed(Frame frame, Character* pet)
    {
        var own = base.GetSpeed(frame, pet);
        var owner = GetOwner(frame, pet);
        return owner == null ? own : FPMath.Max(own, owner->CharacterData.Speed(frame, owner));
    }

    protected override FP GetAcceleration(Frame frame, Character* pet)
    {
        var own = base.GetAcceleration(frame, pet);
        var owner = GetOwner(frame, pet);
        return owner == null ? own : FPMath.Max(own, owner->CharacterData.Acceleration(frame, owner));
    }

    protected override FP GetDeceleration(Frame frame, Character* pet)
    {
        var own = base.GetDeceleration(frame, pet);
        var owner = GetOwner(frame, pet);
        return owner == null ? own : FPMath.Max(own, owner->CharacterData.Deceleration(frame, owner));
    }
}
