using System.Collections;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

// What the player owns: items and currencies.
public sealed partial class PlayerAccountData
{
    private const string BattlePassItemId = "battle_pass";

    private readonly BackendInventory _inventory = new();
    private readonly Dictionary<string, int> _pendingCurrency = [];
    private readonly Dictionary<string, int> _confirmedCurrency = [];

    public IUserInventory Inventory => _inventory;

    public bool HasBattlePass => _inventory.Has(BattlePassItemId);

    /// <summary>The gold of the first two battles buys a first hero. Until then nothing should lead a newcomer to spend it on upgrades.</summary>
    public bool IsSavingForFirstHero => GamesPlayed < 3 && !_inventory.Exists(static item => item is { ItemClass: LoadoutConfig.Skin, UnitPrice: > 0 });

    /// <summary>Balances as the server last told them: "GE" gems, "GO" gold, "BT" battle tokens, "KE" keys.</summary>
    public IReadOnlyDictionary<string, int> UserVirtualCurrency => _confirmedCurrency;

    /// <summary>Changes that screens show before the server has confirmed them. Every read of the balances drops them.</summary>
    public IReadOnlyDictionary<string, int> PendingVirtualCurrencyDelta => _pendingCurrency;

    /// <summary>The balance to show: confirmed plus pending.</summary>
    public int BalanceOf(string currency) => _confirmedCurrency.GetValueOrDefault(currency) + _pendingCurrency.GetValueOrDefault(currency);

    /// <param name="value">The whole pending change, not an addition to it.</param>
    public void SetPendingUserCurrency(string currency, int value)
    {
        _pendingCurrency[currency] = value;
        OnUserCurrencyChanged.Invoke();
        OnPlayerAccountDataChanged.Invoke();
    }

    private void OnSetVirtualCurrency(Dictionary<string, int>? balances)
    {
        if (balances is null)
            return;
        _confirmedCurrency.Clear();
        _pendingCurrency.Clear();
        foreach (var (currency, amount) in balances)
            (_confirmedCurrency[currency], _pendingCurrency[currency]) = (amount, 0);
        Announce(OnUserCurrencyChanged);
    }

    private void OnInventoryUpdated(IReadOnlyList<ItemInstance>? items, bool loadInventory)
    {
        if (!loadInventory || items is null)
            return;
        _inventory.SetInventory(items);
        Announce(ValidateLoadout, OnUserInventoryChanged);
    }

    /// <summary>The inventory as the server last listed it.</summary>
    public sealed class BackendInventory : IUserInventory
    {
        private readonly List<IReadonlyItemInstance> _items = [];

        public BrakkaAction<IUserInventory> OnInventoryChanged { get; } = new();

        public List<ItemInstance> PendingInventory { get; } = [];

        public IEnumerable<IReadonlyItemInstance> Inventory => _items;

        public bool Has(string itemId) => Exists(item => item.ItemId == itemId);

        public int CountOf(string itemId) => Find(item => item.ItemId == itemId) is { } owned ? owned.RemainingUses ?? 1 : 0;

        public IReadonlyItemInstance? Find(Predicate<IReadonlyItemInstance> match) => _items.Find(match);

        public bool Exists(Predicate<IReadonlyItemInstance> match) => _items.Exists(match);

        public IEnumerable<IReadonlyItemInstance> Where(Func<IReadonlyItemInstance, bool> match) => _items.Where(match);

        public void Clear()
        {
            _items.Clear();
            PendingInventory.Clear();
        }

        public void SetInventory(IEnumerable<ItemInstance> items)
        {
            Clear();
            _items.AddRange(items.Select(static item => new ReadonlyItemInstance(item)));
            if (Find(static item => item.ItemId == LoadoutConfig.RetiredItemId) is { } retired)
                _items.Remove(retired);
            OnInventoryChanged.Invoke(this);
        }

        public IEnumerator<IReadonlyItemInstance> GetEnumerator() => _items.GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    }
}
