using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The card of an amount of currency inside a bundle, where the offer's price stands for that amount.</summary>
public sealed class StoreCurrencyOfferView : BaseOfferUI
{
    public CanvasGroup? canvasGroup;
    public Text? displayNameText;
    public Image? itemIcon;

    public override void OnClick()
    {
        base.OnClick();
        AskToBuy(currencyType?.Sprite);
    }

    protected override void SetupCard(Offer offer)
    {
        CurrencyData.TryGetValue(offer.Currency, out var currency);
        displayNameText?.Value = currency is null
            ? offer.Item?.DisplayName ?? ""
            : $"{offer.Price:N0} {(currency.priceModifer * offer.Price > 1 ? currency.displayNamePlural : currency.displayName)}";
        itemIcon.ShowPicture(currency is null ? offer.Item?.LoadPicture() : currency.icon);
        canvasGroup?.Interactable = !IsOwned;
    }
}
