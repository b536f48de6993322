namespace Thornmaw.Simulation.Campaign;

/// <summary>What conditions and actions may look at while a step is tested.</summary>
public interface ICampaignContext;

/// <summary>The hero who is taught, the script that runs, and the frame that both are in.</summary>
public sealed class CampaignContext : ICampaignContext
{
    public EntityRef self { get; set; }

    public Frame currentFrame { get; set; } = null!;

    public EntityRef campaign { get; set; }
}

/// <summary>Something that a step does.</summary>
public interface IAction
{
    void Execute(ICampaignContext context);
}

/// <summary>A condition that a step waits for.</summary>
public interface IScorer
{
    bool Score(ICampaignContext context);
}

/// <summary>A step of the script: it waits until its conditions hold, then acts.</summary>
public interface IQualifier
{
    /// <summary>Null when there is nothing to do.</summary>
    IAction? action { get; }

    bool Score(ICampaignContext context);
}

public abstract unsafe class ActionBase : IAction
{
    public void Execute(ICampaignContext context)
    {
        var step = (CampaignContext)context;
        var frame = step.currentFrame;
        Execute(frame, frame.GetCharacter(step.self), frame.GetCampaignEntity(step.campaign));
    }

    protected abstract void Execute(Frame frame, Character* hero, CampaignEntity* script);
}

public abstract unsafe class ScorerBase : IScorer
{
    public bool Score(ICampaignContext context)
    {
        var step = (CampaignContext)context;
        var frame = step.currentFrame;
        return Holds(frame, frame.GetCharacter(step.self), frame.GetCampaignEntity(step.campaign));
    }

    protected abstract bool Holds(Frame frame, Character* hero, CampaignEntity* script);
}

/// <summary>Several actions, run in order.</summary>
public sealed class CompositeAction(IReadOnlyList<IAction> actions) : IAction
{
    public IReadOnlyList<IAction> actions { get; } = actions;

    public void Execute(ICampaignContext context)
    {
        for (var i = 0; i < actions.Count; i++)
            actions[i].Execute(context);
    }
}

/// <summary>A step whose conditions must all hold; without any it goes on at once.</summary>
public sealed class AllOrNothing(IReadOnlyList<IScorer> scorers) : IQualifier
{
    public IReadOnlyList<IScorer> scorers { get; } = scorers;

    public IAction? action { get; init; }

    public bool Score(ICampaignContext context)
    {
        for (var i = 0; i < scorers.Count; i++)
        {
            if (!scorers[i].Score(context))
                return false;
        }

        return true;
    }
}
