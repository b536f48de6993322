using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>Strikes the target with the basic attack until told otherwise.</summary>
public sealed unsafe class QueueBasicAttack : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (self->Target.IsNull)
            return;
        self->IsAutoAttacking = true;
        self->Queue(0, self->CharacterData.BasicAbility);
    }
}

/// <summary>Readies the first special ability against the target.</summary>
public sealed unsafe class QueuePrimaryAbility : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (self->Target.IsNull)
            return;
        switch (self->CharacterData)
        {
            case HeroData hero:
                self->Queue(1, hero.SpecialAbilities[0]);
                break;
            case BossMobData boss:
                self->Queue(1, boss.SpecialAbilities[0]);
                break;
        }
    }
}

/// <summary>Readies the second special ability against the target. An escape is kept for trouble: hurt, with the target close.</summary>
public sealed unsafe class QueueSecondaryAbility : ActionBase
{
    private static readonly FP Hurt = FP.Parse("0.75");

    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (self->Target.IsNull || self->CharacterData is not HeroData hero)
            return;
        var special = hero.SpecialAbilities[1];
        if (special.Instance is not MovementAbilityData { IsEscape: true } escape || IsInTrouble(frame, self, escape))
            self->Queue(2, special);
    }

    private static bool IsInTrouble(Frame frame, Character* self, MovementAbilityData escape)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null
            && self->CharacterStatus.Health < self->CharacterData.MaxHealth(frame, self) * Hurt
            && TargetingHelper.InAttackRange(frame, self, target, escape.GetStatsForLevel(self->AbilityStatus.AbilityLevels[2]).Range);
    }
}

public sealed unsafe class ResetQueuedAbility : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) => self->QueuedAbility = default;
}

public sealed unsafe class CancelAutoAttack : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) => self->IsAutoAttacking = false;
}

/// <summary>Does nothing, on purpose.</summary>
public sealed unsafe class NullAction : IAction
{
    public void Execute(IAIContext context)
    {
    }
}

internal static class AbilityQueue
{
    public static void Queue(ref this Character self, int slot, AbilityDataLink ability) =>
        self.QueuedAbility = new QueuedAbilityData { AbilityNum = slot, Ref = ability.Instance };
}
