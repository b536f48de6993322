using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One equipped item.</summary>
[Storable]
public sealed class LoadoutConfigItem
{
    public string? ItemId;

    /// <summary>The item's class in the catalogue: "Skin", "Emote", "Killstreak" or "LoadingScreen".</summary>
    public string? Type;

    public static bool IsEmpty([NotNullWhen(false)] LoadoutConfigItem? item) => string.IsNullOrEmpty(item?.ItemId) || string.IsNullOrEmpty(item.Type);
}

/// <summary>What a player takes into matches: a skin, emotes, a killstreak and a loading screen.</summary>
public sealed class LoadoutConfig
{
    public const string Skin = "Skin";
    public const string Emote = "Emote";
    public const string Killstreak = "Killstreak";
    public const string LoadingScreen = "LoadingScreen";

    /// <summary>A killstreak that is no longer offered; old accounts may still hold it.</summary>
    public const string RetiredItemId = "Small Drone Kill Streak";

    /// <summary>The first item of a type is the one that counts; emotes keep their order.</summary>
    public List<LoadoutConfigItem> ConfigItems = [];

    /// <summary>How many items of a type there may be; one of a type that is not listed.</summary>
    public Dictionary<string, int> Slots = new() { [Emote] = 2 };

    /// <summary>The first item of a type, or null.</summary>
    public LoadoutConfigItem? First(string type) => ConfigItems.Find(item => item?.Type == type);

    /// <summary>Appends an item, unless its type's slots are full. The slot index is ignored.</summary>
    public void AddItem(string itemId, string type, int slotIndex = -1)
    {
        if (CountOf(type) < Slots.GetValueOrDefault(type ?? "", 1))
            ConfigItems.Add(new() { ItemId = itemId, Type = type });
    }

    /// <summary>Drops what the player does not own, tops each type up from the defaults, and fills one that is still empty with what there is.</summary>
    public void Validate(IUserInventory inventory, IEnumerable<LoadoutConfigItem> defaults)
    {
        var removed = ConfigItems.RemoveAll(item => !IsOwned(item));
        if (removed > 0)
            Log.Warning($"Removing {removed} corrupted item(s) from loadout config");
        foreach (var group in defaults.GroupBy(static item => item.Type))
        {
            foreach (var item in group)
            {
                if (!IsOwned(item))
                    Log.Error($"Loadout Item (Type:{group.Key}  ID:{item.ItemId}) listed in defaults is not listed in player's inventory!");
                else if (CountOf(group.Key) >= group.Count())
                    break;
                // A copy, because screens edit the items in place.
                else if (group.Key == Emote || !ConfigItems.Exists(held => held.Type == item.Type && held.ItemId == item.ItemId))
                    ConfigItems.Add(new() { ItemId = item.ItemId, Type = item.Type });
            }
            if (CountOf(group.Key) == 0 && inventory.Find(item => item.ItemClass == group.Key) is { } owned)
                ConfigItems.Add(new() { ItemId = owned.ItemId, Type = group.Key });
        }

        bool IsOwned(LoadoutConfigItem? item) => !LoadoutConfigItem.IsEmpty(item) && inventory.Has(item.ItemId!);
    }

    private int CountOf(string? type) => ConfigItems.Count(item => item?.Type == type);
}
