namespace Thornmaw.Services;

/// <summary>What a new player starts with.</summary>
public sealed class StartContent
{
    public int Rating { get; set; } = 1000;
    public Dictionary<string, int> Currencies { get; set; } = [];
    public List<string> Items { get; set; } = [];
    public Dictionary<string, string> Data { get; set; } = [];
}

/// <summary>What a match pays.</summary>
public sealed class MatchRewardRules
{
    public double GoldAMinute { get; set; } = 12;
    public double GoldADeed { get; set; } = 4;

    /// <summary>At most this many kills, assists and objectives are paid for each minute of a match.</summary>
    public double DeedsAMinute { get; set; } = 4;

    public double LongestMatch { get; set; } = 20;
    public double LosersShare { get; set; } = 0.6;
    public int Tokens { get; set; } = 3;

    /// <param name="score">1 won, 0 lost, 0.5 when nobody won.</param>
    public List<ChestReward> RewardsFor(double minutes, double deeds, double score)
    {
        minutes = Math.Min(minutes, LongestMatch);
        var gold = minutes * GoldAMinute + Math.Min(deeds, minutes * DeedsAMinute) * GoldADeed;
        List<ChestReward> rewards =
        [
            new() { Id = "GO", Value = (int)(gold * ShareOf(score)) },
            new() { Id = "BT", Value = (int)Math.Ceiling(Tokens * ShareOf(score)) },
        ];
        return rewards.FindAll(reward => reward.Value > 0);
    }

    public int ExperienceFor(double minutes, double score) => (int)(Math.Min(minutes, LongestMatch) * 10 * ShareOf(score));

    private double ShareOf(double score) => double.Lerp(LosersShare, 1, score);
}

/// <summary>A mission's chest, as far as the server must know it.</summary>
public sealed class ServerMission
{
    /// <summary>Refuses a second request for a chest, so a client that missed the first answer knows it was paid.</summary>
    public const string AlreadyRewarded = "This mission has been rewarded.";

    public string Guid { get; set; } = "";

    /// <summary>For missions of rank: how many tiers above the first must have been reached.</summary>
    public int? NeededTier { get; set; }

    public int EpisodesNeeded { get; set; }
    public List<ChestReward> Rewards { get; set; } = [];

    /// <summary>What single steps give, by the step's own id.</summary>
    public Dictionary<string, ChestReward> StepRewards { get; set; } = [];
}

/// <summary>A rank that players rise to and fall from by their rating.</summary>
public sealed class TierTable
{
    public int Tier { get; set; }
    public string Title { get; set; } = "";
    public string RankBadge { get; set; } = "";
    public int Demote { get; set; }
    public int Promote { get; set; }

    /// <summary>How much of a loss counts while the rating is below <see cref="Promote"/>. Below 1, whoever wins half their matches rises.</summary>
    public double LossShare { get; set; } = 1;

    public List<ChestReward> Reward { get; set; } = [];
}
