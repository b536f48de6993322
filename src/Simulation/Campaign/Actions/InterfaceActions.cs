using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>Shows the step's text.</summary>
public sealed unsafe class NextUI : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnNextUIDescription(script->curIndex);
}

/// <summary>Lets the player go on with the "continue" button.</summary>
public sealed unsafe class SetWaitForContinue : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnWaitForContinue();
}

/// <summary>Lets the player go on with any input.</summary>
public sealed unsafe class SetWaitForAnyInput : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnWaitForAnyInput();
}

/// <summary>Releases the button with which the player went on.</summary>
public sealed unsafe class SetClearContinue : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnClearWaitForContinue();
}

public sealed unsafe class HideUIGroup(CampaignDirectories.BaseAction record) : ActionBase
{
    private readonly UIGroup groupToHide = record.uiGroup;

    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        frame.Events.OnSwapUI(groupToHide, false);
        if (groupToHide is UIGroup.All or UIGroup.Movement)
            frame.Events.OnRemoveMovementTarget();
    }
}

public sealed unsafe class ShowUIGroup(CampaignDirectories.BaseAction record) : ActionBase
{
    private readonly UIGroup groupToShow = record.uiGroup;

    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnSwapUI(groupToShow, true);
}

/// <summary>Plays the step's animation.</summary>
public sealed unsafe class StartAnimation : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.Events.OnStartAnimation(script->curIndex);
}

/// <summary>Forgets that an earlier animation has ended. It goes before <see cref="StartAnimation"/>.</summary>
public sealed unsafe class ResetAnimationComplete : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script) => frame.RuntimeConfig.isAnimationComplete = false;
}

/// <summary>Gives the player the step's reward.</summary>
public sealed unsafe class GrantReward : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        SimulationLog.Info("Campaign Event OnGrantReward triggered");
        frame.Events.OnGrantReward(script->curIndex);
    }
}
