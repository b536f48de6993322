namespace Thornmaw.Simulation.AI;

/// <summary>Weighs its options and answers with the action of the one it picks.</summary>
public abstract class SelectorBase
{
    private static readonly IAction noop = new NoopAction();

    public required IReadOnlyList<IQualifier> qualifiers { get; init; }

    public required IDefaultQualifier defaultQualifier { get; init; }

    public IAction Select(IAIContext context) => Select(context, qualifiers, defaultQualifier).action ?? noop;

    protected abstract IQualifier Select(IAIContext context, IReadOnlyList<IQualifier> qualifiers, IDefaultQualifier defaultQualifier);

    private sealed class NoopAction : IAction
    {
        public void Execute(IAIContext context)
        {
        }
    }
}

/// <summary>Picks the best option; among equals the earlier one, the default before all.</summary>
public sealed class HighestScoreWins : SelectorBase
{
    protected override IQualifier Select(IAIContext context, IReadOnlyList<IQualifier> qualifiers, IDefaultQualifier defaultQualifier)
    {
        IQualifier best = defaultQualifier;
        var highest = defaultQualifier.Score(context);
        for (var i = 0; i < qualifiers.Count; i++)
        {
            var score = qualifiers[i].Score(context);
            if (score <= highest)
                continue;
            highest = score;
            best = qualifiers[i];
        }

        return best;
    }
}

/// <summary>Picks the first option that beats the default, without looking at those behind it.</summary>
public sealed class FirstScoreWins : SelectorBase
{
    protected override IQualifier Select(IAIContext context, IReadOnlyList<IQualifier> qualifiers, IDefaultQualifier defaultQualifier)
    {
        var bar = defaultQualifier.Score(context);
        for (var i = 0; i < qualifiers.Count; i++)
        {
            if (qualifiers[i].Score(context) > bar)
                return qualifiers[i];
        }

        return defaultQualifier;
    }
}
