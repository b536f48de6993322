namespace Thornmaw.Services;

public enum RewardType
{
    Currency = 0,
    Item = 1,
}

/// <summary>One thing that a chest, a match or a mission gives.</summary>
public sealed class ChestReward
{
    public RewardType Type { get; set; }

    /// <summary>A currency's code or an item's id.</summary>
    public string Id { get; set; } = "";

    public int Value { get; set; }

    /// <summary>Set when this is the price of an item that the player owned already: the id of that item.</summary>
    public string? InPlaceOf { get; set; }
}
