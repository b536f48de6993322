using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>A pet has lost touch with its hero.</summary>
public sealed unsafe class IsOutsidePetRange : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var owner = frame.GetCharacter(self->Owner);
        return owner != null
            && self->CharacterData is PetMobData pet
            && FPVector2.Distance(self->Transform2D.Position, owner->Transform2D.Position) > pet.MaxRange;
    }
}

public sealed unsafe class IsOwnerTargetNotNull : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var owner = frame.GetCharacter(self->Owner);
        return owner != null && !owner->Target.IsNull;
    }
}

/// <summary>The owner attacks something else than this character does.</summary>
public sealed unsafe class IsOwnerTargetDifferent : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var owner = frame.GetCharacter(self->Owner);
        return owner != null && !self->Target.IsNull && !owner->Target.IsNull && owner->Target.Ref != self->Target.Ref;
    }
}

/// <summary>The character follows its owner.</summary>
public sealed unsafe class IsTargetOwner : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        !self->Target.IsNull && !self->Owner.IsNull && self->Target.Ref == self->Owner.Ref;
}

/// <summary>The character has a target, and it isn't its owner.</summary>
public sealed unsafe class IsTargetNotOwner : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        !self->Target.IsNull && !self->Owner.IsNull && self->Target.Ref != self->Owner.Ref;
}

/// <summary>The player wants pets to attack buildings, and one is near.</summary>
public sealed unsafe class IsWantedBuildingNear : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => ObjectiveChain.FindForPet(frame, self) != null;
}

/// <summary>The best thing to attack in view is near the owner. A pet would run to and fro between its hero and whoever is farther away.</summary>
public sealed unsafe class IsEnemyNearOwner : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var owner = frame.GetCharacter(self->Owner);
        var enemy = frame.GetCharacter(TargetingHelper.GetTarget(frame, self));
        return owner != null && enemy != null
            && self->CharacterData is PetMobData pet
            && FPVector2.Distance(owner->Transform2D.Position, enemy->Transform2D.Position) <= pet.MaxRange;
    }
}
