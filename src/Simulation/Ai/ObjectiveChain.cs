using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>The order in which bots take enemy structures: generator, middle gate, nexus.</summary>
internal static unsafe class ObjectiveChain
{
    private const int Gap = 2;

    /// <summary>A standing structure and the spot beside it, towards the middle, from which bots attack or defend it.</summary>
    public readonly struct Objective(Character* structure)
    {
        public readonly Character* Structure = structure;

        public FPVector2 Approach =>
            Structure->Transform2D.Position + new FPVector2(Structure->CharacterStatus.Team == Team.Blue ? Gap : -Gap, 0);
    }

    /// <summary>The first enemy structure of the order that still stands.</summary>
    public static bool TryGetNext(Frame frame, Team team, out Objective objective)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        objective = default;
        return team switch
        {
            Team.Blue => Stands(frame, structures.RedShieldGen, out objective)
                || Stands(frame, structures.RedMiddleGate, out objective)
                || Stands(frame, structures.RedNexus, out objective),
            Team.Red => Stands(frame, structures.BlueShieldGen, out objective)
                || Stands(frame, structures.BlueMiddleGate, out objective)
                || Stands(frame, structures.BlueNexus, out objective),
            _ => false,
        };
    }

    /// <summary>The team's own nexus.</summary>
    public static bool TryGetOwnNexus(Frame frame, Team team, out Objective nexus)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        nexus = default;
        return team switch
        {
            Team.Blue => Stands(frame, structures.BlueNexus, out nexus),
            Team.Red => Stands(frame, structures.RedNexus, out nexus),
            _ => false,
        };
    }

    /// <summary>The structure that a pet attacks because its player wants buildings attacked; null when none is near its hero.</summary>
    public static Character* FindForPet(Frame frame, Character* pet)
    {
        var hero = frame.GetCharacter(pet->Owner);
        if (hero == null || pet->CharacterTargeting.TargetType != CharacterType.Objective || pet->CharacterData is not PetMobData data
            || !TryGetNext(frame, pet->CharacterStatus.Team, out var next) || next.Structure->CharacterStatus.CannotBeAttacked)
            return null;
        var isNear = FPVector2.Distance(hero->Transform2D.Position, next.Structure->Transform2D.Position) <= data.MaxRange;
        return isNear && TargetingHelper.HasVision(pet, next.Structure, frame) ? next.Structure : null;
    }

    private static bool Stands(Frame frame, EntityRefContainer reference, out Objective objective)
    {
        var structure = frame.GetCharacter(reference);
        objective = new Objective(structure);
        return structure != null && !structure->CharacterStatus.IsDead;
    }
}
