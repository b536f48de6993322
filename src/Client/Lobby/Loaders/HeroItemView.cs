using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The card of one skin in <see cref="SkinCards"/>.</summary>
public sealed class HeroItemView : Behaviour
{
    [NotStored] public string HeroID = "";
    public Text HeroName = null!;

    /// <summary>Its text in the template is a format: {0} the price, {1} the currency.</summary>
    public Text? SkinPrice;

    /// <summary>Its text in the template is a format: {0} the price.</summary>
    public Text? YellowFrameText;

    public Text? RedFrameText;
    public Image HeroImage = null!;
    public Image? RarityImg;
    public Button HeroButton = null!;
    public SceneObject? YellowFrame;
    public SceneObject? RedFrame;
    public SceneObject? Locked;
    public SceneObject? Selected;

    /// <summary>Fills a new card, whose texts still hold their formats.</summary>
    internal void Show(SkinDataAsset skin, Sprite? rarity, bool isOwned, Offer? offer)
    {
        HeroID = skin.CatalogItem.ItemId;
        HeroName.Value = skin.CatalogItem.DisplayName;
        HeroImage.Sprite = skin.SkinSprite_256;
        RarityImg?.Sprite = rarity;
        GetComponent<RarityLight>()?.Show(skin.SkinData.Rarity);

        var isRed = !isOwned && skin.SkinData.FrameColorEnum == FrameColorEnum.Red;
        Selected?.SetActive(false);
        Locked?.SetActive(!isOwned);
        YellowFrame?.SetActive(!isOwned);
        RedFrame?.SetActive(isRed);
        RedFrameText?.Value = skin.SkinData.FrameText;
        SkinPrice?.SceneObject.SetActive(isRed && offer != null);
        foreach (var text in (ReadOnlySpan<Text?>)[SkinPrice, YellowFrameText])
            text?.Value = offer == null
                ? ""
                : string.Format(CultureInfo.InvariantCulture, text.Value, offer.Price, CurrencyKeys.StringNameFromKey(offer.Currency));
    }
}
