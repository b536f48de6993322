using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>The order in which bots take enemy structures: generator, middle gate, nexus.</summary>
internal static unsafe class ObjectiveChain
{
    /// <summary>A standing structure and the walkable spot beside it from which bots deal with it.</summary>
    public readonly struct Objective(Character* structure, int offset)
    {
        public readonly Character* Structure = structure;

        public FPVector2 Approach => Structure->Transform2D.Position + new FPVector2(offset, 0);
    }

    /// <summary>The first enemy structure of the order that still stands.</summary>
    public static bool TryGetNext(Frame frame, Team team, out Objective objective)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        objective = default;
        return team switch
        {
            Team.Blue => Stands(frame, structures.RedShieldGen, -2, out objective)
                || Stands(frame, structures.RedMiddleGate, -2, out objective)
                || Stands(frame, structures.RedNexus, -2, out objective),
            Team.Red => Stands(frame, structures.BlueShieldGen, 2, out objective)
                || Stands(frame, structures.BlueMiddleGate, 2, out objective)
                || Stands(frame, structures.BlueNexus, 2, out objective),
            _ => false,
        };
    }

    /// <summary>The team's own nexus, with the spot in front of it.</summary>
    public static bool TryGetOwnNexus(Frame frame, Team team, out Objective nexus)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        nexus = default;
        return team switch
        {
            Team.Blue => Stands(frame, structures.BlueNexus, 2, out nexus),
            Team.Red => Stands(frame, structures.RedNexus, -2, out nexus),
            _ => false,
        };
    }

    private static bool Stands(Frame frame, EntityRefContainer reference, int offset, out Objective objective)
    {
        var structure = frame.GetCharacter(reference);
        objective = new Objective(structure, offset);
        return structure != null && !structure->CharacterStatus.IsDead;
    }
}
