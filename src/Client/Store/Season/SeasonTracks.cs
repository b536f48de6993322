using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The two kinds of challenges and of pass rewards, and the player's progress in them.</summary>
public static class SeasonTracks
{
    /// <summary>For everybody.</summary>
    public const string Free = "standard";

    /// <summary>For owners of the pass.</summary>
    public const string Pass = "battle";

    /// <summary>Whether the player has reached the last level, so that further stars have no effect.</summary>
    internal static bool IsPassComplete(this PlayerAccountData account, TitleData title) =>
        title.BattlePassMaxTiers > 0 && account.PassLevel >= title.BattlePassMaxTiers;

    /// <summary>The season's last week with challenges; 0 before they have arrived.</summary>
    internal static int LastWeek(this TitleData title) =>
        title.Challenges.Where(challenge => challenge.Season == title.SeasonId).Select(static challenge => challenge.Week).DefaultIfEmpty().Max();

    /// <summary>Shows the level of the pass and the stars towards the next.</summary>
    internal static void ShowProgress(PlayerAccountData account, TitleData title, Text level, Slider bar, Text amount)
    {
        var isComplete = account.IsPassComplete(title);
        var stars = isComplete ? PassReward.StarsPerLevel : account.StarCount % PassReward.StarsPerLevel;
        level.Value = $"{account.PassLevel:D2}";
        (bar.MaxValue, bar.Value, amount.Value) = (PassReward.StarsPerLevel, stars, isComplete ? "Complete" : $"{stars} / {PassReward.StarsPerLevel}");
    }

    internal static ChallengeProgress? ProgressOf(this PlayerAccountData account, Challenge challenge) =>
        account.PlayerChallengesProgress.FirstOrDefault(progress => challenge.Equals(progress));

    internal static bool IsComplete(this Challenge challenge, ChallengeProgress? progress) =>
        progress is not null && (progress.Success || progress.Amount >= challenge.KeyMax);
}
