namespace Thornmaw.Services;

/// <summary>A challenge or a player's progress in it. The two are equal when they are about the same task.</summary>
public interface IEquatableChallenge : IEquatable<IEquatableChallenge>
{
    string Key { get; }
    int Season { get; }
    string Type { get; }
    int Week { get; }

    internal static bool AreEqual(IEquatableChallenge one, IEquatableChallenge? other) =>
        other is not null && (one.Key, one.Season, one.Type, one.Week) == (other.Key, other.Season, other.Type, other.Week);

    internal static int HashOf(IEquatableChallenge record) => HashCode.Combine(record.Key, record.Season, record.Type, record.Week);
}

/// <summary>A task of a season's week, the same for everybody.</summary>
public sealed class Challenge : IEquatableChallenge
{
    public string ChallengeDescription { get; set; } = "";

    /// <summary>The <see cref="Deed"/> that it counts; "campCaptured:BossMob" counts only those with that detail.</summary>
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

    public bool Equals(IEquatableChallenge? other) => IEquatableChallenge.AreEqual(this, other);

    public override int GetHashCode() => IEquatableChallenge.HashOf(this);
}

/// <summary>How far a player has come with a challenge.</summary>
public sealed class ChallengeProgress : IEquatableChallenge
{
    public int Amount { get; set; }
    public string Key { get; set; } = "";
    public int Season { get; set; }
    public bool SingleMatch { get; set; }
    public bool Success { get; set; }
    public bool Granted { get; set; }
    public string Type { get; set; } = "";
    public int Week { get; set; }

    public bool Equals(IEquatableChallenge? other) => IEquatableChallenge.AreEqual(this, other);

    public override int GetHashCode() => IEquatableChallenge.HashOf(this);

    internal bool IsOf(Challenge challenge) => Equals(challenge);
}

/// <summary>What a level of the season's pass gives.</summary>
public sealed record PassReward
{
    /// <summary>How many stars make a level.</summary>
    public const int StarsPerLevel = 10;

    public string ItemID { get; set; } = "";
    public int PassLevel { get; set; }
    public int Quantity { get; set; }

    /// <summary>"Currency" or "Item".</summary>
    public string RewardType { get; set; } = "Currency";

    public int Season { get; set; }
    public string Type { get; set; } = "standard";
    public bool Granted { get; set; }

    /// <inheritdoc cref="ChestReward.InPlaceOf"/>
    public string? InPlaceOf { get; set; }
}
