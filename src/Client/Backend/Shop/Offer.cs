using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What an offer is paid with.</summary>
public enum OfferType
{
    /// <summary>Gems or gold.</summary>
    VC = 1,

    /// <summary>Any other currency; such an offer can't be bought.</summary>
    Custom = 2,
}

/// <summary>One price of one item in one store.</summary>
public sealed class Offer
{
    public string StoreId = "";
    public string ItemId = "";
    public string Currency = "";
    public int Price;
    public OfferType Type;

    /// <summary>The custom data of the store's entry, or else of the item.</summary>
    public object? CustomData;

    /// <summary>Null when the catalogue lacks the item that the store names.</summary>
    public CatalogItem? Item;

    /// <summary>Called after the offer has been bought.</summary>
    public Action<Offer>? Callback;
}

/// <summary>Compares offers across readings of a store.</summary>
public static class OfferExtensions
{
    /// <summary>The same item in the same store, whatever the price.</summary>
    public static bool IsEqual(this Offer? offer, Offer? other) =>
        offer == other || (offer != null && other != null && offer.StoreId == other.StoreId && offer.ItemId == other.ItemId);
}
