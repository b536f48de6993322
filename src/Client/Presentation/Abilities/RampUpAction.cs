using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What shows that an ability is about to strike.</summary>
public class RampUpAction : AbilityAction
{
    protected override bool ActiveWhenTriggered => false;

    /// <summary>Ends the action; for animations and wired events.</summary>
    public void CallToDespawn() => Despawn();

    public override void OnAbilityTriggered(EventOnAbilityTriggered triggered) => SetTriggeredState();

    public override void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed) => Despawn();

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        PlayActionSequence();
    }
}

/// <summary>A warning that lies where the ability will strike.</summary>
public sealed class GroundTargetRampUp : RampUpAction
{
    protected override void SetActiveState(bool on)
    {
        PutOnGround();
        base.SetActiveState(on);
    }
}
