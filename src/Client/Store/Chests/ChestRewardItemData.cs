using Thornmaw.Engine;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>One reward as screens show it. It is a value, so that filling in a copy leaves the icon map alone.</summary>
[Storable]
public struct ChestRewardItemData
{
    public string? displayName;

    /// <summary>The name of exactly one, where it differs: "Gem".</summary>
    public string? singularName;

    /// <summary>A currency's code or an item's id.</summary>
    public string? rewardID;

    public string? description;

    /// <summary>The kind of an item, as players read it; currencies have none.</summary>
    public string? itemClass;

    /// <summary>The rarity of an item, from 0 to 4.</summary>
    public int rarity;

    public Sprite? RewardIcon;

    /// <summary>The picture for large places: a heap of what the icon shows one of.</summary>
    public Sprite? demoImage;

    /// <summary>The upper end, where a range is promised in place of an amount.</summary>
    public int fakeAmount;

    public int amount;

    /// <summary>If this was paid in place of an item that the player owned already, the name of that item.</summary>
    public string? ownedName;

    /// <summary>The amount to print before the name: none for a single item.</summary>
    public readonly int PrintedAmount => itemClass is not null && amount == 1 ? 0 : amount;

    /// <summary>The name that fits the amount.</summary>
    public readonly string PrintedName => displayName is null ? "" : amount == 1 ? singularName ?? displayName : displayName;
}

/// <summary>The record of every currency and item, by its id. Inject it by the name <see cref="ChestCameraContext.IconMapName"/>.</summary>
[Storable]
public sealed class RewardIconDictionary : SerializableDictionary<string, ChestRewardItemData>
{
    /// <summary>The record of an id with an amount; an unknown id gets one without words or pictures.</summary>
    /// <param name="inPlaceOf">The owned item whose price this is.</param>
    public ChestRewardItemData Describe(string rewardId, int amount, string? inPlaceOf = null)
    {
        TryGetValue(rewardId, out var item);
        return item with { rewardID = rewardId, amount = amount, ownedName = inPlaceOf is null ? null : Describe(inPlaceOf, 1).displayName };
    }
}
