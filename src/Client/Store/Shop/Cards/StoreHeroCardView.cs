using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The card of a hero or a skin. Pressing it opens the preview, where the skin is bought.</summary>
public sealed class StoreHeroCardView : BaseOfferUI
{
    public Text displayNameText = null!;
    public Image rarityBackground = null!;
    public Image heroImage = null!;
    public RarityLight? rarity;
    public Text? heroAbilityAutoText;
    public Text? heroAbilityAText;
    public Text? heroAbilityBText;
    public Image? abilityAutoImage;
    public Image? abilityAImage;
    public Image? abilityBImage;

    /// <summary>The tutorial's highlight.</summary>
    public SceneObject? outer;

    /// <summary>Shown while the preview describes this card's skin.</summary>
    public SceneObject? selectedMark;

    public SkinDataAsset? m_skinAsset { get; private set; }

    [Inject] public SkinUtils SkinUtils { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;

    public override void OnClick()
    {
        base.OnClick();
        SkinSelectSignal.Dispatch(m_skinAsset);
    }

    internal static void ShowAbility(AbilityDataAsset? ability, Text? name, Image? icon)
    {
        name?.Value = ability?.CatalogItem.DisplayName ?? "";
        icon.ShowPicture(ability?.UIIcon);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        WhenInjected(() => Listen(SkinSelectSignal, OnSkinSelected, Until.Destroyed), isShown: false);
    }

    protected override void SetupCard(Offer offer)
    {
        m_skinAsset = SkinUtils.GetSkinDataAssetBySkinId(offer.ItemId);
        if (m_skinAsset is not { } skin)
        {
            SceneObject.SetActive(false);
            return;
        }
        displayNameText.Value = skin.CatalogItem.DisplayName;
        rarityBackground.ShowPicture(SkinUtils.GetRarityBackgroundSprite(skin.SkinData.Rarity));
        heroImage.ShowPicture(skin.storeCard);
        rarity?.Show(skin.SkinData.Rarity);
        ShowAbility(skin.BasicAbility, heroAbilityAutoText, abilityAutoImage);
        ShowAbility(skin.SpecialAbility(0), heroAbilityAText, abilityAImage);
        ShowAbility(skin.SpecialAbility(1), heroAbilityBText, abilityBImage);
    }

    private void OnSkinSelected(SkinDataAsset? skin) => selectedMark?.SetActive(IsActiveAndEnabled && skin is not null && skin == m_skinAsset);
}
