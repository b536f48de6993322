using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Lists the offers of one store as cards, anew whenever it is shown, the store arrives or the inventory changes.</summary>
public abstract class BaseStoreVendor : InjectedLoader
{
    public string storeID = "";

    /// <summary>An offer is listed if any of these accepts it. Without filters, every offer of the store is listed.</summary>
    public List<OfferFilter> offerFilters = [];

    /// <summary>How many of the first offers to leave out, because another list shows them.</summary>
    public int Skipped;

    /// <summary>Says why there are no cards.</summary>
    public ListStates? States;

    /// <summary>The heading over the cards, hidden when there are none.</summary>
    public SceneObject? Caption;

    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    private bool IsWaiting => States is { Waiting.ActiveSelf: true };

    public abstract void PopulateVendor(IUserInventory inventory);

    /// <summary>The offers to show, in the store's order.</summary>
    public virtual IEnumerable<Offer> GetFilteredOffers()
    {
        var store = ShopService.IsClosed(storeID) ? [] : ShopService.GetStoreItems(storeID);
        var offers = Pick(store?.Values.AsEnumerable() ?? []).ToList();
        Caption?.SetActive(offers.Count > 0);
        if (store is null)
            States?.ShowWaiting();
        else
            States?.ShowCount(offers.Count);
        return offers;
    }

    /// <summary>Those of a store's offers that this vendor shows.</summary>
    public virtual IEnumerable<Offer> Pick(IEnumerable<Offer> offers) => offers.Where(offer => offerFilters.Count == 0 || Match(offer)).Skip(Skipped);

    public bool Match(Offer offer) => offerFilters.Exists(filter => filter.Match(offer));

    protected override void OnCreated()
    {
        base.OnCreated();
        WhenInjected(ListenToShop, isShown: false);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        WhenInjected(() =>
        {
            Refresh();
            // The store may have failed to load before this list was shown, and nothing else would request it again.
            if (IsWaiting && !ShopService.ShopIsOpen.IsPending)
                ShopService.Shop.GetStore(storeID);
        }, isShown: false);
    }

    private void ListenToShop()
    {
        Listen(PlayerAccountData.Inventory.OnInventoryChanged, _ => Refresh(), Until.Destroyed);
        Listen(ShopService.Shop.OnGetStore, offers => RefreshIfOwn(offers.FirstOrDefault()?.StoreId), Until.Destroyed);
        Listen(ShopService.Shop.OnGetEmptyStore, RefreshIfOwn, Until.Destroyed);
        Listen(ShopService.Shop.OnGetStoreError, _ => ShowFailureIfWaiting(), Until.Destroyed);
        Listen(ShopService.Shop.OnGetItemsError, _ => ShowFailureIfWaiting(), Until.Destroyed);
        // A retry reads the catalogue, after which all stores are read again too.
        if (States?.RetryButton is { } retry)
            Listen(retry.OnClick, Retry, Until.Destroyed);
    }

    private void Retry()
    {
        States!.ShowWaiting();
        ShopService.Shop.GetItems(Shop.MainCatalog);
    }

    private void RefreshIfOwn(string? arrived)
    {
        if (arrived == storeID)
            Refresh();
    }

    private void ShowFailureIfWaiting()
    {
        if (IsWaiting)
            States!.ShowFailed();
    }

    private void Refresh()
    {
        if (IsActiveAndEnabled)
            PopulateVendor(PlayerAccountData.Inventory);
    }
}

/// <summary>Fills cards that stand in the screen's file; those that are left over hide.</summary>
public sealed class LimitedVendor : BaseStoreVendor
{
    public BaseOfferUI[] limitedCards = [];

    public override IEnumerable<Offer> Pick(IEnumerable<Offer> offers) => base.Pick(offers).Take(limitedCards.Length);

    public override void PopulateVendor(IUserInventory inventory)
    {
        var offers = GetFilteredOffers().ToList();
        for (var i = 0; i < limitedCards.Length; i++)
            limitedCards[i].Show(offers.ElementAtOrDefault(i));
    }
}

/// <summary>Makes a card for each offer.</summary>
public sealed class PooledVendor : BaseStoreVendor
{
    public BaseOfferUI CardUITemplate = null!;
    public Transform OffersContainer = null!;

    public override void PopulateVendor(IUserInventory inventory)
    {
        // Existing cards are reused in their order, so that selection and scroll position survive a purchase.
        var cards = OffersContainer.Children.Select(static child => child.GetComponent<BaseOfferUI>()).OfType<BaseOfferUI>().ToList();
        var offers = GetFilteredOffers().ToList();
        for (var i = 0; i < Math.Max(cards.Count, offers.Count); i++)
            (i < cards.Count ? cards[i] : CardUITemplate.Instantiate(OffersContainer)).Show(offers.ElementAtOrDefault(i));
    }
}
