using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>The player asks to go on.</summary>
public sealed unsafe class WaitForContinue : ScorerBase
{
    /// <summary>
    /// A text stays at least this long. The client holds its button until it hears that the script went on, so the same
    /// press still arrives a few ticks later and must not skip the next text too.
    /// </summary>
    private static readonly FP LeastReadingTime = FP.Half;

    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script)
    {
        ref var status = ref script->CampaignStatus;
        if (frame.Global->GameController.GameTimer < status.continueAgainAt || !frame.GetPlayerInput(hero->Player)->CampaignInput.Continue.WasPressed)
            return false;
        status.continueAgainAt = frame.Global->GameController.GameTimer + LeastReadingTime;
        SimulationLog.Info("CONTINUING");
        return true;
    }
}

/// <summary>The hero has come to the marked place.</summary>
public sealed unsafe class WaitToReachLocation : ScorerBase
{
    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script) =>
        FPVector2.Distance(hero->Transform2D.Position, script->CampaignStatus.targetLocation) < 1;
}

/// <summary>The hero stands in the light that shows the marked place.</summary>
public sealed unsafe class WaitToReachLight : ScorerBase
{
    /// <summary>How far players see the light reach. A hero glides on for two metres after the key is released.</summary>
    private static readonly FP Radius = FP.Parse("2.5");

    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script) =>
        FPVector2.Distance(hero->Transform2D.Position, script->CampaignStatus.targetLocation) < Radius;
}

/// <summary>The marked character is dead or gone, or none is marked.</summary>
public sealed unsafe class WaitForTargetKilled : ScorerBase
{
    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script)
    {
        var target = frame.GetCharacter(script->CampaignStatus.targetCharacter);
        return target == null || target->CharacterStatus.IsDead;
    }
}

/// <summary>The marked character lives again, or is gone for good.</summary>
public sealed unsafe class WaitForTargetRespawned : ScorerBase
{
    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script)
    {
        var target = frame.GetCharacter(script->CampaignStatus.targetCharacter);
        return target == null || !target->CharacterStatus.IsDead;
    }
}

/// <summary>The client has shown the animation that the script asked for.</summary>
public sealed unsafe class WaitForAnimationContinue : ScorerBase
{
    protected override bool Holds(Frame frame, Character* hero, CampaignEntity* script) => frame.RuntimeConfig.isAnimationComplete;
}
