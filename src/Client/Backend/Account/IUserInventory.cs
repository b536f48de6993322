using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The items that a player owns, in the order in which the server lists them.</summary>
public interface IReadonlyUserInventory : IEnumerable<IReadonlyItemInstance>
{
    IEnumerable<IReadonlyItemInstance> Inventory { get; }

    IReadonlyItemInstance? Find(Predicate<IReadonlyItemInstance> match);

    bool Exists(Predicate<IReadonlyItemInstance> match);

    IEnumerable<IReadonlyItemInstance> Where(Func<IReadonlyItemInstance, bool> match);
}

/// <summary>Items that a screen expects before the server has listed them. The next inventory empties the list.</summary>
public interface IPendingUserInventory
{
    List<ItemInstance> PendingInventory { get; }
}

/// <summary>What a player owns.</summary>
public interface IUserInventory : IReadonlyUserInventory, IPendingUserInventory
{
    BrakkaAction<IUserInventory> OnInventoryChanged { get; }

    bool Has(string itemId);

    /// <summary>The uses that are left of an item: 0 when it is not owned, 1 for one that is not used up.</summary>
    int CountOf(string itemId);
}
