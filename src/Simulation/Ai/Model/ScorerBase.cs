using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>Base of the yes-or-no tests: worth its score while the test holds for the thinking character.</summary>
public abstract unsafe class ScorerBase : IScorer
{
    public FP score { get; set; }

    public FP Score(IAIContext context)
    {
        var think = (AIContext)context;
        var frame = think.currentFrame;
        var self = frame.GetCharacter(think.self);
        return self != null && Holds(frame, self) ? score : 0;
    }

    protected abstract bool Holds(Frame frame, Character* self);
}
