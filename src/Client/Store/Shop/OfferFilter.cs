using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Picks offers. Every list that is not empty must have an entry that accepts the offer.</summary>
[Storable]
public sealed class OfferFilter
{
    public List<string> currencies = [];
    public List<CatalogItemFilter> itemFilters = [];
    public List<IntFilter> priceFilters = [];
    public List<string> storeFilters = [];
    public List<OfferType> offerTypeFilters = [];

    public bool Match(Offer? offer) =>
        offer is not null
        && Allows(currencies, offer.Currency)
        && (itemFilters.Count == 0 || itemFilters.Exists(filter => filter.Match(offer.Item)))
        && (priceFilters.Count == 0 || priceFilters.Exists(filter => filter.Equals(offer.Price)))
        && Allows(storeFilters, offer.StoreId)
        && Allows(offerTypeFilters, offer.Type);

    private static bool Allows<T>(List<T> allowed, T value) => allowed.Count == 0 || allowed.Contains(value);

    /// <summary>Picks catalogue items; all of its conditions are required.</summary>
    [Storable]
    public sealed class CatalogItemFilter
    {
        public BoolFilters canBecomeCharacter;
        public BoolFilters isLimitedEdition;
        public BoolFilters isStackable;
        public BoolFilters isTradable;
        public List<string> itemIds = [];
        public List<string> classFilters = [];

        /// <summary>The item needs only one of these tags.</summary>
        public List<string> tags = [];

        /// <summary>What a flag of the item must be.</summary>
        public enum BoolFilters
        {
            Any,
            True,
            False,
        }

        public bool Match(CatalogItem? item) =>
            item is not null
            && Accepts(canBecomeCharacter, item.CanBecomeCharacter)
            && Accepts(isLimitedEdition, item.IsLimitedEdition)
            && Accepts(isStackable, item.IsStackable)
            && Accepts(isTradable, item.IsTradable)
            && Allows(itemIds, item.ItemId)
            && Allows(classFilters, item.ItemClass)
            && (tags.Count == 0 || tags.Exists(item.Tags.Contains));

        private static bool Accepts(BoolFilters filter, bool flag) => filter == BoolFilters.Any || flag == (filter == BoolFilters.True);
    }
}
