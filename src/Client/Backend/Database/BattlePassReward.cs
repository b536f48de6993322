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

    /// <summary>If the player owned the item of this reward already, its id; the reward is then the item's price.</summary>
    public string? InPlaceOf { get; } = entry.GetValueOrDefault("InPlaceOf") as string;

    /// <summary>Identifies the reward, both in the season's list and in the player's record of having got it.</summary>
    public (int Season, int Level, string Track, string Item) Key => (Season, PassLevel, Type, InPlaceOf ?? ItemID);
}
