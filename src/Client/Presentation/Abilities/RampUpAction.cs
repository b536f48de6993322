using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What shows that an ability is about to strike.</summary>
public class RampUpAction : AbilityAction
{
    protected override bool ActiveWhenTriggered => false;

    /// <summary>Ends the action; for animations and wired events.</summary>
    public void CallToDespawn() => Despawn();

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        PlayActionSequence();
    }

    protected override void AddListeners()
    {
        this.Listen<EventOnAbilityTriggered>(OnAbilityTriggered);
        this.Listen<EventOnAbilityDestroyed>(OnAbilityDestroyed);
    }

    private void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (AbilityActionRoot.EntityRefAreEqual(triggered.Ability))
            SetTriggeredState();
    }

    private void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed)
    {
        if (AbilityActionRoot.EntityRefAreEqual(destroyed.Ability))
            Despawn();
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
