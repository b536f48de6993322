namespace Thornmaw.Simulation.AI;

/// <summary>Forgets the target and the last attacker.</summary>
public sealed unsafe class ResetTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        // The remaining waypoints lead to the old target.
        if (!self->Target.IsNull)
            self->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        self->Target.IsNull = true;
        self->AICharacterStatus.LastDamaged.IsNull = true;
    }
}

public sealed unsafe class GetClosestEnemyInView : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) =>
        self->Target = TargetingHelper.GetTarget(frame, self);
}

/// <summary>Attacks whoever struck this character last, or that hero's pet.</summary>
public sealed unsafe class GetLastAttacked : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var attacker = self->AICharacterStatus.LastDamaged;
        if (attacker.IsType(EntityTypes.Character))
            self->Target = TargetingHelper.CheckPets(frame, self, attacker.Ref);
    }
}

/// <summary>Follows the owner.</summary>
public sealed unsafe class SetOwnerAsTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (!self->Owner.IsNull)
            self->Target = self->Owner;
    }
}

/// <summary>Attacks what the owner attacks.</summary>
public sealed unsafe class GetOwnerTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var owner = frame.GetCharacter(self->Owner);
        if (owner != null && !owner->Target.IsNull)
            self->Target = owner->Target;
    }
}

/// <summary>Attacks the building near its hero that the player wants attacked.</summary>
public sealed unsafe class GetWantedBuilding : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) =>
        self->Target = EntityRefContainer.Of(ObjectiveChain.FindForPet(frame, self));
}

/// <summary>Attacks the enemy structure whose turn it is.</summary>
public sealed unsafe class SetObjectiveTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (ObjectiveChain.TryGetNext(frame, self->CharacterStatus.Team, out var objective))
            self->Target = objective.Structure->EntityRef;
    }
}
