namespace Thornmaw.Simulation.AI;

/// <summary>Something a character does once its selector has chosen.</summary>
public interface IAction
{
    void Execute(IAIContext context);
}

/// <summary>Base of the actions that write a character's intentions into the frame.</summary>
public abstract unsafe class ActionBase : IAction
{
    public void Execute(IAIContext context)
    {
        var think = (AIContext)context;
        var frame = think.currentFrame;
        var self = frame.GetCharacter(think.self);
        if (self != null)
            Execute(frame, self, think);
    }

    protected abstract void Execute(Frame frame, Character* self, AIContext think);
}

/// <summary>Several actions, run in order.</summary>
public sealed class CompositeAction(IReadOnlyList<IAction> actions) : IAction
{
    public IReadOnlyList<IAction> actions { get; } = actions;

    public void Execute(IAIContext context)
    {
        for (var i = 0; i < actions.Count; i++)
            actions[i].Execute(context);
    }
}

/// <summary>Leaves the choice to another selector and runs what that one picks.</summary>
public sealed class SelectorAction(SelectorBase selector) : IAction
{
    public SelectorBase selector { get; } = selector;

    public void Execute(IAIContext context) => Select(context).Execute(context);

    public IAction Select(IAIContext context) => selector.Select(context);
}
