using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>Does nothing, on purpose.</summary>
public sealed class NullAction : IAction
{
    public void Execute(ICampaignContext context)
    {
    }
}

public sealed unsafe class EnablePlayerInput : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnEnablePlayerInput();
}

public sealed unsafe class DisablePlayerInput : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnDisablePlayerInput();
}

/// <summary>Teaches the hero all of its abilities.</summary>
public sealed unsafe class ForceEnablePrimaryAbility : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        ref var abilities = ref hero->AbilityStatus;
        abilities.AbilityLevels = default;
        abilities.SpecialAbilityLocked = default;
        abilities.AbilityUseLocked = false;
        for (var ability = 0; ability < CharacterAbilityStatus.AbilityLevelsSize; ability++)
            frame.Events.OnCharacterAppliedUpgrade(hero->EntityRef, ability);
    }
}

public sealed unsafe class ForceStopAutoAttack : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => hero->IsAutoAttacking = false;
}

/// <summary>Marks a place to walk to.</summary>
public sealed unsafe class SetMovementTargetLocation(CampaignDirectories.BaseAction record) : ActionBase
{
    private readonly FPVector2 position = record.position;

    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        script->CampaignStatus.targetLocation = position;
        frame.Events.OnSetMovementTarget(position);
    }
}
