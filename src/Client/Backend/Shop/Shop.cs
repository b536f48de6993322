using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Knows the catalogue of goods, reads stores as offers and buys them; every outcome is reported by an event.</summary>
public sealed class Shop : IDisposable
{
    public const string MainCatalog = "VirtualGoods";

    /// <summary>The catalogues pulled so far, by name.</summary>
    public readonly Dictionary<string, List<CatalogItem>> Items = [];

    /// <summary>The catalogue has arrived; tells whether it has items.</summary>
    public readonly EngineBoolEvent OnGetItems = new();

    public readonly BackendErrorEvent OnGetItemsError = new();
    public readonly EngineOfferListEvent OnGetStore = new();

    /// <summary>Names a store that has been read and sells nothing, which the empty list of its offers can't.</summary>
    public readonly EngineEvent<string> OnGetEmptyStore = new();

    public readonly BackendErrorEvent OnGetStoreError = new();
    public readonly EngineOfferListEvent OnGetPromoOffers = new();
    public readonly BackendErrorEvent OnGetPromoOffersError = new();
    public readonly EngineOfferEvent OnPurchase = new();
    public readonly BackendPurchaseErrorEvent OnPurchaseFailure = new();
    public readonly EngineIntEvent OnSpendGems = new();
    public readonly BackendErrorEvent OnSpendGemsError = new();
    public readonly EngineIntEvent OnSpendGold = new();
    public readonly BackendErrorEvent OnSpendGoldError = new();

    private readonly Dictionary<string, CatalogItem> _purchasableItems = [];
    private readonly List<Offer> _unanswered = [];

    public Shop() => PromiseCloudScript.OnGetCatalog.AddListener(OnGetCatalogItems);

    public void Dispose() => PromiseCloudScript.OnGetCatalog.RemoveListener(OnGetCatalogItems);

    /// <summary>Null for an unknown id, and before the catalogue has arrived.</summary>
    public CatalogItem? FindItem(string? itemId) => itemId == null ? null : _purchasableItems.GetValueOrDefault(itemId);

    public void GetItems(string catalogName) =>
        PromiseCloudScript.GetCatalogItems(catalogName).Done(null, failure => OnGetItemsError.Invoke(ErrorOf(failure)));

    public List<CatalogItem> GetItemsByCategory(string category) => [.. Items.Values.SelectMany(items => items).Where(item => item.ItemClass == category)];

    public void GetStore(string storeId) => ReadStore(storeId, offers =>
    {
        if (offers.Count == 0)
            OnGetEmptyStore.Invoke(storeId);
        OnGetStore.Invoke(offers);
    }, OnGetStoreError);

    public void GetPromoOffers(string? seasonId = null) =>
        ReadStore(string.IsNullOrEmpty(seasonId) ? "PromoOffers" : seasonId + "_PromoOffers", OnGetPromoOffers.Invoke, OnGetPromoOffersError);

    /// <summary>Whether the server has yet to answer a purchase of this offer.</summary>
    public bool IsBuying(Offer offer) => _unanswered.Exists(offer.IsEqual);

    public void Purchase(Offer offer)
    {
        if (offer.Type == OfferType.Custom)
            throw new NotImplementedException("Custom Currencies are not yet supported");
        if (offer.Type != OfferType.VC)
            throw new ArgumentOutOfRangeException(nameof(offer), offer.Type, "There is no such type of offer.");
        _unanswered.Add(offer);
        PromiseCloudScript.PurchaseItem(offer).Finally(() => _unanswered.Remove(offer))
            .Done(_ => OnPurchase.Invoke(offer), failure => OnPurchaseFailure.Invoke(ErrorOf(failure), offer));
    }

    public void SpendGems(int amount, object? data = null) => Spend(CurrencyKeys.Gem, amount, data, OnSpendGems, OnSpendGemsError);

    public void SpendGold(int amount, object? data = null) => Spend(CurrencyKeys.Gold, amount, data, OnSpendGold, OnSpendGoldError);

    private static void Spend(string currency, int amount, object? data, EngineIntEvent spent, BackendErrorEvent failed) =>
        PromiseCloudScript.RunScript(
                "SpendCurrency", new SpendCurrencyRequest { VirtualCurrency = currency, Amount = amount, Data = data }, logEvent: false, once: true)
            .Done(() => spent.Invoke(amount), failure => failed.Invoke(ErrorOf(failure)));

    private static ServiceError ErrorOf(Exception failure) =>
        (failure as BackendErrorException)?.backendError ?? new ServiceError(ServiceError.InvalidRequest, failure.Message);

    private void OnGetCatalogItems(string? catalogName, CatalogResult result)
    {
        if (catalogName is not (null or "" or MainCatalog))
            return;
        _purchasableItems.Clear();
        foreach (var item in result.Catalog)
            _purchasableItems[item.ItemId] = item;
        if (result.Catalog.Count > 0)
            Items[MainCatalog] = result.Catalog;
        OnGetItems.Invoke(result.Catalog.Count > 0);
    }

    private void ReadStore(string storeId, Action<List<Offer>> read, BackendErrorEvent failed) =>
        PromiseCloudScript.Call<StoreResult>("GetStoreItems", new StoreRequest { StoreId = storeId })
            .Done(result => read(GetOffersFromStore(storeId, result.Store)), failure => failed.Invoke(ErrorOf(failure)));

    private List<Offer> GetOffersFromStore(string storeId, List<StoreItem> entries)
    {
        var offers = new List<Offer>();
        foreach (var entry in entries)
        {
            var item = FindItem(entry.ItemId);
            if (item == null)
                Log.Warning($"Unknown item id: {entry.ItemId}. Is it defined inside VirtualGoods? Have you fetched VirtualGoods catalog? ");
            offers.AddRange(entry.VirtualCurrencyPrices.Select(price => new Offer
            {
                StoreId = storeId,
                ItemId = entry.ItemId,
                Currency = price.Key,
                Price = (int)price.Value,
                Type = price.Key is CurrencyKeys.Gem or CurrencyKeys.Gold ? OfferType.VC : OfferType.Custom,
                CustomData = entry.CustomData ?? item?.CustomData,
                Item = item,
            }));
        }
        return offers;
    }
}
