namespace Thornmaw.Services;

/// <summary>How a match moves a player's rating, and what rating its bots have.</summary>
internal static class Rating
{
    private const double Step = 32;

    /// <summary>Two new friends of a veteran would lose every match for weeks, if the bots followed the plain average.</summary>
    private const int MostAboveWeakest = 300;

    /// <summary>An expected result changes the rating little, a surprising one much.</summary>
    public static int After(int own, int opponents, double score, double lossShare)
    {
        var expected = 1 / (1 + Math.Pow(10, (opponents - own) / 400.0));
        var change = Step * (score - expected);
        return Math.Max(0, own + (int)Math.Round(change < 0 ? change * lossShare : change));
    }

    /// <summary>What bots count as in a match with these players. Nobody adds more to it than somebody a little above the weakest.</summary>
    public static int OfBots(IReadOnlyCollection<int> players)
    {
        var highest = players.Min() + MostAboveWeakest;
        return (int)players.Average(rating => int.Min(rating, highest));
    }
}
