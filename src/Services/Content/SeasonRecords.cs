namespace Thornmaw.Services;

/// <summary>A task of a season's week, the same for everybody.</summary>
public sealed class Challenge
{
    public string ChallengeDescription { get; set; } = "";

    /// <summary>The match event that it counts; "event:word" counts only those that name the word.</summary>
    public string Key { get; set; } = "";

    public int KeyMax { get; set; }
    public int RewardAmount { get; set; }

    /// <summary>"Stars", or a currency's code.</summary>
    public string RewardType { get; set; } = "Stars";

    public int Season { get; set; }
    public bool SingleMatch { get; set; }

    /// <summary>"standard", or "battle" for owners of the season's pass.</summary>
    public string Type { get; set; } = "standard";

    public int Week { get; set; }
}

/// <summary>How far a player has come with a challenge.</summary>
public sealed class ChallengeProgress
{
    public int Amount { get; set; }
    public string Key { get; set; } = "";
    public int Season { get; set; }
    public bool SingleMatch { get; set; }
    public bool Success { get; set; }
    public bool Granted { get; set; }
    public string Type { get; set; } = "";
    public int Week { get; set; }

    internal bool IsOf(Challenge challenge) =>
        (Key, Season, Type, Week) == (challenge.Key, challenge.Season, challenge.Type, challenge.Week);
}

/// <summary>What a level of the season's pass gives.</summary>
public sealed record PassReward
{
    public string ItemID { get; set; } = "";
    public int PassLevel { get; set; }
    public int Quantity { get; set; }

    /// <summary>"Currency" or "Item".</summary>
    public string RewardType { get; set; } = "Currency";

    public int Season { get; set; }
    public string Type { get; set; } = "standard";
    public bool Granted { get; set; }
}
