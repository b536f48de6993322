using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>An <see cref="AttackAction"/> for charges and jumps, whose user plays the sequence at the end of the way.</summary>
public class MoveAttackAction : AttackAction, IMoveAttackEvents
{
    [Stored] public EngineEvent OnMovementEnd { get; } = new();

    public override void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        SetTriggeredState();
        OnActionSequence.Invoke();
    }

    public void OnMoveAbilityConsumed(EventOnMoveAbilityConsumed consumed)
    {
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
