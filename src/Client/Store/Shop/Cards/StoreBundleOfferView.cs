using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The card of a bundle or a pack, with some of what it holds as smaller cards.</summary>
public sealed class StoreBundleOfferView : BaseOfferUI
{
    public Text BundleDisplayName = null!;
    public Text? description;
    public Image? picture;

    /// <summary>The most smaller cards of all groups together.</summary>
    public int maxSuboffersShown = 2;

    public SubOfferView[] supportedSubOfferTypes = [];

    private int ShownCount => supportedSubOfferTypes.Sum(static group => group.Count);

    public override void OnClick()
    {
        base.OnClick();
        AskToBuy(picture?.Sprite ?? currencyType?.Sprite, priceCounter?.text?.Value);
    }

    /// <summary>Items come first, then drop tables, then currencies; of each kind the fixed cards are filled before new ones are made.</summary>
    public void SetupSubOffers(Offer offer, ItemBundle? bundle)
    {
        foreach (var group in supportedSubOfferTypes)
        {
            group.Count = 0;
            foreach (var card in group.poolContainer?.Children ?? [])
                card.SceneObject.SetActive(false);
        }
        Place(SubOfferView.OfferType.Item, bundle?.BundledItems.Select(OfItem));
        Place(SubOfferView.OfferType.LootTable, bundle?.BundledResultTables.Select(OfItem));
        Place(SubOfferView.OfferType.Currency, bundle?.BundledVirtualCurrencies.Select(entry => Part(entry.Key, entry.Key, (int)entry.Value, null)));

        Offer? OfItem(string id) => ShopService.Shop.FindItem(id) is { } item ? Part(id, offer.Currency, offer.Price, item) : null;

        Offer Part(string id, string currency, int price, CatalogItem? item) =>
            new() { StoreId = offer.StoreId, Type = offer.Type, ItemId = id, Currency = currency, Price = price, Item = item, CustomData = item?.CustomData };
    }

    protected override void SetupCard(Offer offer)
    {
        SetupSubOffers(offer, offer.Item?.Bundle);
        BundleDisplayName.Value = offer.Item?.DisplayName ?? "";
        description?.Value = offer.Item?.Description ?? "";
        picture.ShowPicture(offer.Item?.LoadPicture());
        button?.Interactable = !IsOwned;
    }

    /// <param name="contents">Null in the place of an id that the catalogue lacks.</param>
    private void Place(SubOfferView.OfferType type, IEnumerable<Offer?>? contents)
    {
        var waiting = new Queue<Offer?>(contents ?? []);
        var groups = Array.FindAll(supportedSubOfferTypes, group => group.offerType == type);
        foreach (var group in groups)
        {
            foreach (var card in group.staticViews)
                Fill(group, card, HasRoom(group) && waiting.TryDequeue(out var next) ? next : null);
        }
        foreach (var group in groups)
        {
            while (group.pooledTemplate is not null && HasRoom(group) && waiting.TryDequeue(out var next))
            {
                if (next is null)
                    continue;
                var card = PoolController.SpawnInstance(group.pooledTemplate, group.poolContainer);
                card.Transform.MoveToEnd();
                Fill(group, card, next);
            }
        }
    }

    private bool HasRoom(SubOfferView group) => group.Count < group.maxShown && ShownCount < maxSuboffersShown;

    private static void Fill(SubOfferView group, BaseOfferUI card, Offer? content)
    {
        card.Show(content);
        group.Count += content is null ? 0 : 1;
    }

    /// <summary>The smaller cards for one kind of content.</summary>
    [Storable]
    public sealed class SubOfferView
    {
        public OfferType offerType;
        public BaseOfferUI[] staticViews = [];
        public Transform? poolContainer;
        public BaseOfferUI? pooledTemplate;
        public int maxShown = 2;

        /// <summary>What a bundle can hold.</summary>
        public enum OfferType
        {
            Item,
            LootTable,
            Currency,
        }

        /// <summary>Cards that are filled.</summary>
        public int Count { get; set; }
    }
}
