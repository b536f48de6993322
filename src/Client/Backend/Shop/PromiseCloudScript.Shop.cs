using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

public static partial class PromiseCloudScript
{
    public static BrakkaAction<Offer, PurchaseResult> OnPurchaseItem { get; private set; } = new();

    /// <summary>Names the price that the player saw, so that the server refuses when it has changed.</summary>
    public static Promise<PurchaseResult> PurchaseItem(Offer offer)
    {
        var request = new PurchaseRequest { ItemId = offer.ItemId, StoreId = offer.StoreId, VirtualCurrency = offer.Currency, Price = offer.Price };
        return Call<PurchaseResult>("PurchaseItem", request, once: true).Announced(result => OnPurchaseItem.Invoke(offer, result));
    }
}
