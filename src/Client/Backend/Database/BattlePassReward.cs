using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What a level of the season's pass gives.</summary>
public sealed class BattlePassReward(IReadOnlyDictionary<string, object?> entry)
{
    /// <summary>A catalogue item id or a currency code.</summary>
    public string ItemID { get; } = entry.Required<string>("ItemID");

    public int PassLevel { get; } = entry.Integer("PassLevel");
    public int Quantity { get; } = entry.Integer("Quantity");
    public RewardType RewardType { get; } = Enum.Parse<RewardType>(entry.Required<string>("RewardType"));
    public int Season { get; } = entry.Integer("Season");

    /// <summary>"standard", or "battle" for owners of the pass.</summary>
    public string Type { get; } = entry.Required<string>("Type");

    public bool Granted { get; } = entry.GetValueOrDefault("Granted") is true;

    /// <summary>The item that was due and is owned already, where this is its price.</summary>
    public string? InPlaceOf { get; } = entry.GetValueOrDefault("InPlaceOf") as string;

    /// <summary>The same for a reward of the season and for the player's record of it.</summary>
    public (int Season, int Level, string Track, string Item) Key => (Season, PassLevel, Type, InPlaceOf ?? ItemID);
}
