namespace Thornmaw.Services;

/// <summary>What a battle, level or mission chest held.</summary>
public sealed class BattleChesetRewardResponse
{
    public int Level;
    public List<ChestReward>? Reward;
}

/// <summary>What a watched video brings.</summary>
public sealed class WatchAdsReward
{
    /// <summary>Seconds until the next one.</summary>
    public int Time;

    public List<ChestReward>? Reward;
}

/// <summary>The answer to a watched video, and when the next one may be watched.</summary>
public sealed class WatchAdsResponse
{
    public WatchAdsReward? WatchAdReward;

    /// <summary>Seconds since the previous video.</summary>
    public float DiffTime;

    public int PlayerLevel;
    public int WatchAdDelay;

    /// <summary>Milliseconds since 1970.</summary>
    public long WatchAdLastTimestamp;
}

/// <summary>What the daily chest held.</summary>
public sealed class DailyChestReward
{
    /// <summary>Seconds until the next one.</summary>
    public int Time;

    public List<ChestReward>? Reward;
}

/// <summary>The answer to opening the daily chest, and when it fills again.</summary>
public sealed class DailyChesetRewardResponse
{
    public DailyChestReward? DailyChestReward;

    /// <summary>Seconds since the previous chest.</summary>
    public float DiffTime;

    public int PlayerLevel;
    public float DailyChestDelay;

    /// <summary>Milliseconds since 1970; a float would be off by minutes.</summary>
    public double DailyChestTime;
}

/// <summary>What a match paid.</summary>
public sealed class EndChestRewardResponse
{
    public List<ChestReward>? Rewards;
}
