using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What screens use of the shop: it loads the stores that the title names, keeps their offers and runs purchases.</summary>
public sealed class ShopService : IDisposable
{
    private readonly Dictionary<string, Dictionary<string, Offer>> _offers = [];
    private PlayerAccountData? _account;
    private bool _titleLoaded;

    static ShopService() => GameLoop.WasReset += static () => (Instance, onGetStoreFailed) = (null, null);

    public ShopService(Shop shop)
    {
        Shop = shop;
        Instance ??= this;
        shop.OnGetItems.AddListener(OnShopGetItems);
        shop.OnGetItemsError.AddListener(static _ => Log.Error("Error getting shop items"));
        shop.OnGetStore.AddListener(OnShopGetStore);
        shop.OnGetEmptyStore.AddListener(storeId => _offers[storeId] = []);
        shop.OnGetStoreError.AddListener(static error => Log.Error($"Error getting store:\n{error.Message} {error.Details}"));
        shop.OnPurchase.AddListener(OnShopPurchase);
        shop.OnPurchaseFailure.AddListener(OnShopPurchaseFailure);
    }

    public static ShopService? Instance { get; private set; }

    /// <summary>Called when somebody asks for a store that isn't loaded.</summary>
    public static Action? onGetStoreFailed { get; set; }

    public Shop Shop { get; }
    public TitleData? TitleData { get; set; }

    /// <summary>Resolves with the first catalogue of goods. The stores follow a moment later, each with <see cref="Shop.OnGetStore"/>.</summary>
    public Promise ShopIsOpen { get; } = new("Shop");

    public void BindComponents(PlayerAccountData account, TitleData title)
    {
        (_account, TitleData) = (account, title);
        // Not earlier, so that the title data takes in each answer before this service reads it.
        PromiseCloudScript.OnGetTitleData.AddListener(OnTitleDataLoaded);
    }

    /// <summary>Disposes of the shop too, which holds the service's listeners.</summary>
    public void Dispose()
    {
        PromiseCloudScript.OnGetTitleData.RemoveListener(OnTitleDataLoaded);
        Shop.Dispose();
        if (Instance == this)
            Instance = null;
    }

    /// <summary>A new dictionary by item id. Before the catalogue has arrived, logs an error and returns null.</summary>
    public Dictionary<string, CatalogItem>? GetCatalogItems(string catalogName = Shop.MainCatalog)
    {
        if (Shop.Items.TryGetValue(catalogName, out var items))
            return items.DistinctBy(item => item.ItemId).ToDictionary(item => item.ItemId);
        Log.Error($"Items for Catalog {catalogName} haven't been pulled.");
        return null;
    }

    /// <summary>The offers by item id. For a store that isn't loaded, logs an error and returns null.</summary>
    public Dictionary<string, Offer>? GetStoreItems(string storeId)
    {
        var offers = StoreOrError(storeId);
        if (offers == null)
            onGetStoreFailed?.Invoke();
        return offers;
    }

    /// <summary>Whether the server no longer has the store, so that no screen should wait for it.</summary>
    public bool IsClosed(string storeId) => _titleLoaded && TitleData?.AvailableStores?.Contains(storeId) != true;

    /// <summary>For screens that are redrawn when a store arrives: until then it returns null, and logs no error.</summary>
    public Offer? FindOffer(string storeId, string itemId) => _offers.GetValueOrDefault(storeId)?.GetValueOrDefault(itemId);

    /// <summary>Whether a store sells an item of the class that the player doesn't own.</summary>
    public bool HasNew(string itemClass) => _offers.Values.SelectMany(static offers => offers.Values)
        .Any(offer => offer.Item is { } item && item.ItemClass == itemClass && _account?.Inventory.Has(item.ItemId) == false);

    /// <summary>A failure is reported by <see cref="Shop.OnPurchaseFailure"/>.</summary>
    public void MakePurchase(string storeId, string itemId, Action<Offer>? callback = null)
    {
        if (StoreOrError(storeId) is not { } offers)
            return;
        if (!offers.TryGetValue(itemId, out var offer))
        {
            Log.Error($"{itemId} item not found in store {storeId}.");
            return;
        }
        offer.Callback = callback;
        Shop.Purchase(offer);
    }

    private void OnShopPurchaseFailure(ServiceError error, Offer offer)
    {
        Log.Error("OnShopPurchaseError: " + error.Message);
        // The player may have spent the money, or bought the item, on another machine.
        if (error.Code != ServiceError.ConnectionLost)
            _account?.RefreshUserInventoryAndCurrency().CatchAndDone();
    }

    private Dictionary<string, Offer>? StoreOrError(string storeId)
    {
        if (!_offers.TryGetValue(storeId, out var offers))
            Log.Error($"{storeId} store not found, be sure you've pulled the store.");
        return offers;
    }

    private void OnTitleDataLoaded(TitleDataResult result)
    {
        _titleLoaded = true;
        PopulateStore();
    }

    private void OnShopGetItems(bool hasItems)
    {
        if (ShopIsOpen.IsPending)
            ShopIsOpen.Resolve();
        PopulateStore();
    }

    private void PopulateStore()
    {
        if (!_titleLoaded || ShopIsOpen.IsPending)
            return;
        foreach (var storeId in TitleData?.AvailableStores ?? [])
            Shop.GetStore(storeId);
    }

    private void OnShopGetStore(List<Offer> offers)
    {
        // A store's offers are replaced as a whole, so that those which the server has withdrawn disappear.
        foreach (var storeId in offers.Select(static offer => offer.StoreId).Distinct())
            _offers[storeId] = [];
        foreach (var offer in offers)
            _offers[offer.StoreId][offer.ItemId] = offer;
    }

    private void OnShopPurchase(Offer offer)
    {
        _account?.RefreshUserInventoryAndCurrency().CatchAndDone();
        offer.Callback?.Invoke(offer);
    }
}
