using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The two kinds of challenges and of pass rewards, and the way along them.</summary>
public static class SeasonTracks
{
    /// <summary>For everybody.</summary>
    public const string Free = "standard";

    /// <summary>For owners of the pass.</summary>
    public const string Pass = "battle";

    public const int StarsPerLevel = 10;

    /// <summary>Shows the level of the pass and the stars towards the next.</summary>
    internal static void ShowProgress(PlayerAccountData account, Text level, Slider bar, Text amount)
    {
        var stars = account.StarCount % StarsPerLevel;
        level.Value = $"{account.PassLevel:D2}";
        (bar.MaxValue, bar.Value, amount.Value) = (StarsPerLevel, stars, $"{stars} / {StarsPerLevel}");
    }

    internal static ChallengeProgress? ProgressOf(this PlayerAccountData account, Challenge challenge) =>
        account.PlayerChallengesProgress.FirstOrDefault(progress => challenge.Equals(progress));

    internal static bool IsComplete(this Challenge challenge, ChallengeProgress? progress) =>
        progress is not null && (progress.Success || progress.Amount >= challenge.KeyMax);
}
