using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

public static partial class PromiseCloudScript
{
    /// <summary>Names the price that the player saw, so that the server refuses when it has changed.</summary>
    public static Promise<PurchaseResult> PurchaseItem(Offer offer)
    {
        var request = new PurchaseRequest { ItemId = offer.ItemId, StoreId = offer.StoreId, VirtualCurrency = offer.Currency, Price = offer.Price };
        return Call<PurchaseResult>("PurchaseItem", request).Then(result =>
        {
            OnPurchaseItem.Invoke(offer, result);
            return result;
        });
    }
}
