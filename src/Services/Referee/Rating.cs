namespace Thornmaw.Services;

/// <summary>How a match moves a player's rating.</summary>
internal static class Rating
{
    private const double Step = 32;

    /// <summary>An expected result changes the rating little, a surprising one much.</summary>
    public static int After(int own, int opponents, double score, double lossShare)
    {
        var expected = 1 / (1 + Math.Pow(10, (opponents - own) / 400.0));
        var change = Step * (score - expected);
        return Math.Max(0, own + (int)Math.Round(change < 0 ? change * lossShare : change));
    }
}
