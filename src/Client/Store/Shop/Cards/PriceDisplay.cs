using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Writes an offer's price beside the icon of its currency, red while it can't be paid, or "OWNED" in place of both.</summary>
internal static class PriceDisplay
{
    public static void Show(Offer offer, bool isOwned, PlayerAccountData account, CurrencyData currencies, Image? icon, InterpelatedTextCounter? counter,
        Color color)
    {
        currencies.TryGetValue(offer.Currency, out var currency);
        icon?.Sprite = currency?.icon;
        icon?.SceneObject.SetActive(!isOwned && currency?.icon is not null);
        if (counter is null)
            return;
        counter.text?.Color = isOwned ? Theme.Current.Color("Leaf") : ColorOf(offer, account, color);
        if (isOwned)
            counter.SetText("OWNED");
        else
            counter.SetCurrentValue((double)offer.Price * (currency?.priceModifer ?? 1), currency?.FormatCode ?? counter.textFormat);
    }

    /// <param name="usual">The colour of a price that the player can pay. A dark one stands on gold, where glowing red can't be read.</param>
    public static Color ColorOf(Offer offer, PlayerAccountData account, Color usual) =>
        account.BalanceOf(offer.Currency) < offer.Price ? Theme.Current.Color(usual.G < 0.5f ? "Rust" : "Ember") : usual;
}
