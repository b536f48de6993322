using Thornmaw.Lockstep;
using Thornmaw.Simulation.AI;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

public sealed class DecisionTests
{
    private static readonly AIContext Context = new();

    [Theory]
    // An option's worth by the five rules, for the scores of its tests and a threshold of 2.
    [InlineData(new[] { 1, 2, 3, 4 }, 7, 0, 10, 10, 0)]
    [InlineData(new[] { 3, 4 }, 7, 7, 7, 7, 7)]
    [InlineData(new[] { 2, 5, 1, 9 }, 14, 0, 17, 17, 7)]
    [InlineData(new[] { 4, -3 }, 4, 0, 0, 1, 4)]
    [InlineData(new[] { 2 }, 0, 0, 0, 2, 2)]
    [InlineData(new int[0], 0, 0, 0, 0, 0)]
    public void ScoresAddUpByTheRuleOfTheirOption(int[] scores, int above, int all, int minimum, int sum, int whileAbove)
    {
        IScorer[] scorers = [.. scores.Select(score => new Fixed(score))];
        CompositeQualifier[] rules =
        [
            new AllAboveThreshold(scorers, 2), new AllOrNothing(scorers, 2), new MinimumOrNothing(scorers, 2),
            new SumOfAllChildren(scorers), new SumWhileAboveThreshold(scorers, 2),
        ];
        Assert.Equal<FP>([above, all, minimum, sum, whileAbove], rules.Select(rule => rule.Score(Context)));
    }

    [Theory]
    // The place of the chosen option, or -1 for the default, which scores 2.
    [InlineData(new[] { 1, 5, 9, 9 }, 2, 1)]
    [InlineData(new[] { 2, 2 }, -1, -1)]
    [InlineData(new int[0], -1, -1)]
    public void TiesGoToTheEarlierOptionAndTheDefaultComesFirst(int[] scores, int highest, int first)
    {
        var chosen = -2;
        var options = scores.Select((score, i) => (IQualifier)new FixedScore { score = score, action = new Call(() => chosen = i) }).ToList();
        var fallback = new DefaultQualifier { score = 2, action = new Call(() => chosen = -1) };

        new HighestScoreWins { qualifiers = options, defaultQualifier = fallback }.Select(Context).Execute(Context);
        Assert.Equal(highest, chosen);
        new FirstScoreWins { qualifiers = options, defaultQualifier = fallback }.Select(Context).Execute(Context);
        Assert.Equal(first, chosen);
    }

    private sealed class Fixed(int score) : IScorer
    {
        public FP Score(IAIContext context) => score;
    }

    private sealed class Call(Action action) : IAction
    {
        public void Execute(IAIContext context) => action();
    }
}
