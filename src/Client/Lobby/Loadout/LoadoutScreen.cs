using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>One page of the loadout: the slots of a class of items, and a tile for each that can go there. It edits the account's record in place.</summary>
public sealed class LoadoutScreen : View
{
    private const float FlashSeconds = 1;

    // Names of colours in the theme.
    private const string CurrentColor = "Leaf";
    private const string OtherColor = "Steel";
    private const string RefusedColor = "Ember";
    private const string ElsewhereColor = "Gold";

    /// <summary>Interactable while a tile is selected.</summary>
    public CanvasGroup? equipButtonGroup;

    public List<LoadoutInventoryDropSlot> allEquipSlots = [];
    public bool canUnequip;

    /// <summary>The class of its items, such as "Emote".</summary>
    public string supportedType = "";

    public Transform inventoryContainer = null!;
    public LoadoutInventoryItem inventoryItemPrefab = null!;

    /// <summary>Shows the focused item large; it is a loader of catalogue items.</summary>
    public InjectedLoader? m_optionalPreviewUILoader;

    /// <summary>The id of what fills a slot that must not be empty.</summary>
    public string m_optionalDefaultCatalogItem = "";

    public ListStates? States;

    /// <summary>Leads to the store. Shown while that sells an item of this class which the player lacks.</summary>
    public SceneObject? MoreInStore;

    private readonly List<LoadoutInventoryItem> _tiles = [];
    private LoadoutInventoryDropSlot? _currentSlot;
    private bool _isInjected;

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;

    public List<LoadoutConfigItem> EquippedItems => Loadout.ConfigItems.FindAll(item => item.Type == supportedType);

    public int SlotLimit => Loadout.Slots.GetValueOrDefault(supportedType, 1);

    /// <summary>A tile of another class is ignored.</summary>
    public LoadoutInventoryItem? SelectedInventory
    {
        get;
        set
        {
            if (value != null && value.ItemClass != supportedType)
                return;
            field?.Selected = false;
            field = value;
            value?.Selected = true;
            equipButtonGroup?.Interactable = value != null;
        }
    }

    public CatalogItem? FocusedItem
    {
        get;
        set
        {
            field = value;
            GetComponent<ICatalogItemUILoader>()?.LoadToUI(value);
            (m_optionalPreviewUILoader as ICatalogItemUILoader)?.LoadToUI(value);
            foreach (var tile in _tiles)
                tile.EquippedMark?.SetActive(Loadout.ConfigItems.Exists(item => item.ItemId == tile.ItemId));
        }
    }

    private LoadoutConfig Loadout => PlayerAccountData.LoadoutConfig;

    private Shop Shop => ShopService.Shop;

    /// <summary>Without catalogue and inventory, all equipped items would look unknown, and be removed.</summary>
    private bool HasData => Shop.Items.ContainsKey(Shop.MainCatalog) && PlayerAccountData.PromiseLoaded.State == PromiseState.Resolved;

    protected override void OnInjected()
    {
        _isInjected = true;
        Listen(PlayerAccountData.OnUserInventoryChanged, Reload, Until.Destroyed);
        // When the player's data is read, the loadout may become a new object, to which the slots must be bound.
        Listen(PlayerAccountData.OnUserDataChanged, ReloadSlots, Until.Destroyed);
        Listen(Shop.OnGetItems, _ => Reload(), Until.Destroyed);
        Listen(Shop.OnGetItemsError, _ => ShowMissingData(hasFailed: true), Until.Destroyed);
        States?.RetryButton?.OnClick.AddListener(Retry);
        foreach (var slot in allEquipSlots)
            Listen(slot.OnClick, OnSlotClicked, Until.Destroyed);
        Open();
    }

    protected override void OnEnabled()
    {
        if (_isInjected)
            Open();
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        ClearTiles();
        base.OnDisabled();
    }

    private void Open()
    {
        MakeCurrent(allEquipSlots.FirstOrDefault());
        Reload();
    }

    private void Retry()
    {
        ShowMissingData(hasFailed: false);
        Shop.GetItems(Shop.MainCatalog);
    }

    private void ShowMissingData(bool hasFailed)
    {
        if (HasData)
            return;
        if (hasFailed)
            States?.ShowFailed();
        else
            States?.ShowWaiting();
    }

    private void Reload()
    {
        if (!IsActiveAndEnabled)
            return;
        ShowMissingData(hasFailed: false);
        if (HasData)
            LoadInventory();
        ReloadSlots();
    }

    private void ReloadSlots()
    {
        if (!IsActiveAndEnabled || !HasData)
            return;
        var standard = Shop.FindItem(m_optionalDefaultCatalogItem);
        var fallback = canUnequip ? null : standard;
        if (allEquipSlots.Count > 0)
            LoadSlots(fallback);
        else
            RecordWithoutSlots(fallback);
        FocusedItem = EquippedItems.Select(item => Shop.FindItem(item.ItemId)).FirstOrDefault(item => item != null) ?? standard;
    }

    private void LoadSlots(CatalogItem? fallback)
    {
        var equipped = EquippedItems;
        var shown = new HashSet<string>();
        foreach (var (index, slot) in allEquipSlots.Index())
        {
            var record = equipped.ElementAtOrDefault(index);
            slot.Locked = index >= SlotLimit;
            var item = slot.Locked ? null : Shop.FindItem(record?.ItemId) ?? fallback;
            // The player may have equipped an item twice, but the fallback fills only one slot.
            if (item != null && !shown.Add(item.ItemId) && !IsOwned(record))
                item = null;
            slot.Record = Record(record, item);
            slot.CatalogItem = item;
        }
    }

    private void RecordWithoutSlots(CatalogItem? fallback)
    {
        foreach (var record in EquippedItems.DefaultIfEmpty())
            Record(record, (IsOwned(record) ? Shop.FindItem(record!.ItemId) : null) ?? fallback);
    }

    private bool IsOwned(LoadoutConfigItem? record) => record?.ItemId is { } id && PlayerAccountData.Inventory.Has(id);

    /// <summary>Writes the item into an entry, or into a new one. Returns the entry that holds it; an emptied one is dropped at the next save.</summary>
    private LoadoutConfigItem? Record(LoadoutConfigItem? record, CatalogItem? item)
    {
        if (record != null)
        {
            (record.ItemId, record.Type) = (item?.ItemId ?? "", item?.ItemClass ?? "");
            return item == null ? null : record;
        }
        var countBefore = Loadout.ConfigItems.Count;
        if (item != null)
            Loadout.AddItem(item.ItemId, item.ItemClass, -1);
        return Loadout.ConfigItems.ElementAtOrDefault(countBefore);
    }

    private void LoadInventory()
    {
        ClearTiles();
        foreach (var owned in PlayerAccountData.Inventory.Where(item => item.ItemClass == supportedType))
            AddTile(Shop.FindItem(owned.ItemId), isOwned: true);
        if (supportedType == LoadoutConfig.Killstreak)
        {
            foreach (var item in Shop.GetItemsByCategory(supportedType).OrderBy(item => TitleData.TierThatGives(item.ItemId)))
            {
                if (item.ItemId != LoadoutConfig.RetiredItemId && !PlayerAccountData.Inventory.Has(item.ItemId))
                    AddTile(item, isOwned: false);
            }
        }
        MoreInStore?.SetActive(ShopService.HasNew(supportedType));
        States?.ShowCount(_tiles.Count);
    }

    private void AddTile(CatalogItem? item, bool isOwned)
    {
        var tile = PoolController.SpawnInstance(inventoryItemPrefab, inventoryContainer, activate: true);
        tile.Transform.SiblingIndex = _tiles.Count;
        (tile.CatalogItem, tile.IsOwned) = (item, isOwned);
        tile.OnInventoryItemClicked.AddListener(OnTileClicked);
        _tiles.Add(tile);
    }

    private void ClearTiles()
    {
        SelectedInventory = null;
        foreach (var tile in _tiles)
        {
            tile.OnInventoryItemClicked.RemoveListener(OnTileClicked);
            PoolController.DespawnInstance(tile);
        }
        _tiles.Clear();
    }

    private void OnTileClicked(LoadoutInventoryItem tapped)
    {
        if (tapped.selectOnClick)
            SelectedInventory = tapped == SelectedInventory ? null : tapped;
        if (SelectedInventory is not { CatalogItem: { } item } tile)
            return;
        var isEquipping = tile.equipOnClick && tile.IsOwned;
        if (_currentSlot != null)
        {
            Put(item, isEquipping ? _currentSlot : allEquipSlots[0], isEquipping);
            return;
        }
        if (isEquipping)
            Record(EquippedItems.FirstOrDefault(), item);
        FocusedItem = item;
    }

    private void OnSlotClicked(LoadoutInventoryDropSlot slot)
    {
        if (slot.Locked)
            return;
        MakeCurrent(slot);
        if (SelectedInventory is { IsOwned: true, CatalogItem: { } item })
            Put(item, slot, isEquipping: true);
        else if (HasData)
            FocusedItem = slot.CatalogItem = Shop.FindItem(slot.Record?.ItemId);
    }

    private void MakeCurrent(LoadoutInventoryDropSlot? current)
    {
        _currentSlot = current;
        foreach (var slot in allEquipSlots)
            slot.ChangeBackgroundColor(Theme.Current.Color(slot == current ? CurrentColor : OtherColor));
    }

    /// <param name="isEquipping">When false, the slot only shows the item, and the loadout stays as it is.</param>
    private void Put(CatalogItem item, LoadoutInventoryDropSlot slot, bool isEquipping)
    {
        var isThere = slot.ItemId == item.ItemId;
        if (isThere && !canUnequip)
            slot.FlashBackground(Theme.Current.Color(RefusedColor), FlashSeconds);
        else if (!isThere && allEquipSlots.Find(other => other.ItemId == item.ItemId) is { } holder)
            holder.FlashBackground(Theme.Current.Color(ElsewhereColor), FlashSeconds);
        else
        {
            var content = isThere ? null : item;
            if (isEquipping)
                slot.Record = Record(slot.Record, content);
            slot.CatalogItem = content;
        }
        SelectedInventory = null;
        FocusedItem = slot.CatalogItem;
    }
}
