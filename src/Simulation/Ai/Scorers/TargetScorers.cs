namespace Thornmaw.Simulation.AI;

/// <summary>There is something to attack in view.</summary>
public sealed unsafe class IsEnemyInView : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => !TargetingHelper.GetTarget(frame, self).IsNull;
}

/// <summary>The best thing to attack in view is a hero or a hero's pet.</summary>
public sealed unsafe class IsEnemyPlayerInView : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(TargetingHelper.GetTarget(frame, self));
        return target != null && (target->CharacterData.Type() == CharacterType.Hero || target->CharacterData.SubType() == CharacterSubType.PetMob);
    }
}

/// <summary>The best thing to attack in view is at home, where it heals faster than anybody can hurt it.</summary>
public sealed unsafe class IsEnemyAtHome : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(TargetingHelper.GetTarget(frame, self));
        return target != null && target->CharacterStatus.InHealZone;
    }
}

public sealed unsafe class IsTargetNull : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => self->Target.IsNull;
}

public sealed unsafe class IsTargetNotNull : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => !self->Target.IsNull;
}

/// <summary>The team sees the target, and it is within the character's own sight, with no wall or enemy gate between.</summary>
public sealed unsafe class IsTargetInView : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && TargetingHelper.HasVision(self, target, frame);
    }
}

public sealed unsafe class IsTargetAlive : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && !target->CharacterStatus.IsDead;
    }
}

public sealed unsafe class IsTargetNotAlive : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && target->CharacterStatus.IsDead;
    }
}

/// <summary>The target is a hero.</summary>
public sealed unsafe class IsTargetTypePlayer : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && target->CharacterData.Type() == CharacterType.Hero;
    }
}

/// <summary>The target is the tamed boss.</summary>
public sealed unsafe class IsTargetTypeBoss : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && target->CharacterData.SubType() == CharacterSubType.Boss;
    }
}

/// <summary>Somebody struck this character lately.</summary>
public sealed unsafe class IsBeingAttacked : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => !self->AICharacterStatus.LastDamaged.IsNull;
}

/// <summary>A hero struck this character lately.</summary>
public sealed unsafe class IsBeingAttackedByPlayer : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var attacker = frame.GetCharacter(self->AICharacterStatus.LastDamaged);
        return attacker != null && attacker->CharacterData.Type() == CharacterType.Hero;
    }
}
