using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The same for charges and jumps, whose user acts at the end of the way.</summary>
public class MoveAttackAction : AttackAction
{
    [Stored] public EngineEvent OnMovementEnd { get; } = new();

    protected override void AddListeners()
    {
        base.AddListeners();
        this.Listen<EventOnMoveAbilityConsumed>(OnMoveAbilityConsumed);
    }

    protected override void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (!AbilityActionRoot.EntityRefAreEqual(triggered.Ability))
            return;
        SetTriggeredState();
        OnActionSequence.Invoke();
    }

    private void OnMoveAbilityConsumed(EventOnMoveAbilityConsumed consumed)
    {
        if (!AbilityActionRoot.EntityRefAreEqual(consumed.Ability))
            return;
        PlayActionSequence();
        OnMovementEnd.Invoke();
    }
}

/// <summary>A charge or jump that is seen where it ends.</summary>
public sealed class GroundTargetMoveAttack : MoveAttackAction
{
    protected override void SetActiveState(bool on)
    {
        PutOnGround();
        base.SetActiveState(on);
    }
}
