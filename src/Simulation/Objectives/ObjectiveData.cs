using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A structure of a team: it stands where the map puts it, attacks nobody and never comes back.</summary>
public abstract unsafe class ObjectiveData : CharacterData
{
    /// <summary>Seconds for which the defenders remember who struck the structure.</summary>
    private const int AttackerMemory = 3;

    public sealed override CharacterType Type() => CharacterType.Objective;

    public sealed override bool CanRespawn() => false;

    public sealed override Character* CreateCharacter(Frame frame, Team team) =>
        throw new NotSupportedException($"{this} stands where the map puts it and can't be created by itself.");

    /// <summary>Puts the structure on its place; null when there is no room for another character.</summary>
    public Character* Build(Frame frame, in ObjectivePoint place, Team team)
    {
        var structure = Create(frame, team);
        if (structure == null)
            return null;
        structure->Transform2D = new(place.Position, place.Rotation);
        structure->Target = new() { IsNull = true, Ref = structure->EntityRef };
        structure->Owner = structure->Target;
        structure->AICharacterStatus.ObjectiveProtectorCamp.IsNull = true;
        structure->AICharacterStatus.LastDamaged.IsNull = true;
        structure->DynamicBody.InitKinematic(GetStatsForLevel(structure).ShapeConfig);
        structure->DynamicBody.Layer = BodyLayer(team);
        return structure;
    }

    public override void CharacterDeath(Frame frame, Character* structure, EntityRefCharacter killer, AbilityData? ability)
    {
        base.CharacterDeath(frame, structure, killer, ability);
        frame.Signals.OnObjectiveDestroyed(structure->EntityRef, killer);
    }

    public sealed override void CharacterDamaged(
        Frame frame, Character* structure, EntityRefCharacter sender, FP value, AbilityData? ability, bool ignoreArmor)
    {
        var attacker = frame.GetCharacter(sender);
        if (value > 0 && attacker != null && attacker->CharacterData is PetMobData pet)
            (value, ignoreArmor) = (pet.StructureDamage, true);
        var wasOpen = !structure->CharacterStatus.IsDead && !structure->CharacterStatus.CannotBeAttacked;
        base.CharacterDamaged(frame, structure, sender, value, ability, ignoreArmor);
        if (!wasOpen || value <= 0)
            return;

        var camp = frame.GetCamp(structure->AICharacterStatus.ObjectiveProtectorCamp);
        if (camp != null)
            camp->CampData.SetLastAttacked(frame, camp, sender);
        structure->AICharacterStatus.LastDamaged = new() { Ref = sender };
        structure->AICharacterStatus.LastDamagedCooldown = AttackerMemory;
        ReportAttack(frame, structure->Transform2D.Position, structure->CharacterStatus.Team);
    }

    public sealed override EntityRefContainer GetSquadRef(Frame frame, Character* structure) => structure->EntityRef;

    protected virtual int BodyLayer(Team team) => Layers.Objective;

    protected abstract void ReportAttack(Frame frame, FPVector2 position, Team team);
}
