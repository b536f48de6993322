using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The card of a single item, such as an emote.</summary>
public sealed class StoreItemOfferView : BaseOfferUI
{
    public CanvasGroup? canvasGroup;
    public Text? featureText;
    public Text? displayNameText;
    public Image? itemIcon;
    public Text? emoteText;
    public bool playerCanOnlyOwnOne = true;

    public override bool IsOwned => playerCanOnlyOwnOne && base.IsOwned;

    public override void OnClick()
    {
        base.OnClick();
        AskToBuy(itemIcon?.Sprite, emoteText: Offer?.Item?.ItemClass == LoadoutConfig.Emote ? emoteText : null);
    }

    protected override void SetupCard(Offer offer)
    {
        if (offer.Item is not { } item)
        {
            Log.Error($"The CatalogItem data for the offer {{ItemID: {offer.ItemId}}} could not be loaded. Offer button will be disabled");
            SceneObject.SetActive(false);
            return;
        }
        featureText?.Value = item.Description;
        displayNameText?.Value = item.DisplayName;
        itemIcon.ShowPicture(CurrencyData.TryGetValue(offer.ItemId, out var currency) ? currency.icon : item.LoadPicture());
        EmoteText.Show(emoteText, item);
        canvasGroup?.Interactable = !IsOwned;
        button?.Interactable = !IsOwned;
    }
}
