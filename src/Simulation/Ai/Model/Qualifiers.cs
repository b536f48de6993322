using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>A yes-or-no test that is worth its score when it holds and 0 otherwise.</summary>
public interface IScorer
{
    FP Score(IAIContext context);
}

/// <summary>An option of a selector: how good it is now, and what to do when it is picked.</summary>
public interface IQualifier
{
    /// <summary>Null when there is nothing to do.</summary>
    IAction? action { get; }

    FP Score(IAIContext context);
}

/// <summary>The option that a selector falls back on.</summary>
public interface IDefaultQualifier : IQualifier;

public abstract class QualifierBase : IQualifier
{
    public IAction? action { get; init; }

    public abstract FP Score(IAIContext context);
}

/// <summary>Always worth the same.</summary>
public sealed class FixedScore : QualifierBase
{
    public FP score { get; init; }

    public override FP Score(IAIContext context) => score;
}

/// <summary>Always worth the same, and picked when nothing is worth more.</summary>
public sealed class DefaultQualifier : QualifierBase, IDefaultQualifier
{
    public FP score { get; init; }

    public override FP Score(IAIContext context) => score;
}

/// <summary>Worth what its scorers are worth together. Each kind adds them up by its own rule.</summary>
public abstract class CompositeQualifier(IReadOnlyList<IScorer> scorers) : QualifierBase
{
    public IReadOnlyList<IScorer> scorers { get; } = scorers;

    public override FP Score(IAIContext context) => Score(context, scorers);

    protected abstract FP Score(IAIContext context, IReadOnlyList<IScorer> scorers);
}

/// <summary>The sum of the scores above the threshold.</summary>
public sealed class AllAboveThreshold(IReadOnlyList<IScorer> scorers, FP threshold) : CompositeQualifier(scorers)
{
    protected override FP Score(IAIContext context, IReadOnlyList<IScorer> scorers)
    {
        FP sum = 0;
        for (var i = 0; i < scorers.Count; i++)
        {
            var score = scorers[i].Score(context);
            if (score > threshold)
                sum += score;
        }

        return sum;
    }
}

/// <summary>The sum of all scores, or 0 when one of them isn't above the threshold.</summary>
public sealed class AllOrNothing(IReadOnlyList<IScorer> scorers, FP threshold) : CompositeQualifier(scorers)
{
    protected override FP Score(IAIContext context, IReadOnlyList<IScorer> scorers)
    {
        FP sum = 0;
        for (var i = 0; i < scorers.Count; i++)
        {
            var score = scorers[i].Score(context);
            if (score <= threshold)
                return 0;
            sum += score;
        }

        return sum;
    }
}

/// <summary>The sum of all scores, or 0 when that sum isn't above the threshold.</summary>
public sealed class MinimumOrNothing(IReadOnlyList<IScorer> scorers, FP threshold) : CompositeQualifier(scorers)
{
    protected override FP Score(IAIContext context, IReadOnlyList<IScorer> scorers)
    {
        FP sum = 0;
        for (var i = 0; i < scorers.Count; i++)
            sum += scorers[i].Score(context);
        return sum > threshold ? sum : 0;
    }
}

/// <summary>The sum of all scores.</summary>
public sealed class SumOfAllChildren(IReadOnlyList<IScorer> scorers) : CompositeQualifier(scorers)
{
    protected override FP Score(IAIContext context, IReadOnlyList<IScorer> scorers)
    {
        FP sum = 0;
        for (var i = 0; i < scorers.Count; i++)
            sum += scorers[i].Score(context);
        return sum;
    }
}

/// <summary>The sum of the scores before the first one that is below the threshold.</summary>
public sealed class SumWhileAboveThreshold(IReadOnlyList<IScorer> scorers, FP threshold) : CompositeQualifier(scorers)
{
    protected override FP Score(IAIContext context, IReadOnlyList<IScorer> scorers)
    {
        FP sum = 0;
        for (var i = 0; i < scorers.Count; i++)
        {
            var score = scorers[i].Score(context);
            if (score < threshold)
                break;
            sum += score;
        }

        return sum;
    }
}
