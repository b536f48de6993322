using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Describes the selected skin with the price of the card that was pressed, and has it bought.</summary>
public sealed class StoreHeroPurchasePreviewMediator : Mediator
{
    private Offer? m_selectedOffer;
    private SkinDataAsset? m_selectedSkin;

    /// <summary>Raised when the popup has closed after the skin with this item id was bought.</summary>
    public static BrakkaAction<string> onTutorialPurchase { get; } = new();

    [Inject] public StoreHeroPurchasePreview View { get; set; } = null!;
    [Inject] public SkinUtils SkinUtils { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public CurrencyData CurrencyData { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;
    [Inject] public OfferClickedSignal OfferClickedSignal { get; set; } = null!;

    protected override void OnRegister()
    {
        Listen(View.purchaseButton.OnClick, OnPurchaseClick, Until.Destroyed);
        Listen(SkinSelectSignal, OnSkinSelected, Until.Destroyed);
        Listen(OfferClickedSignal, OnOfferClicked, Until.Destroyed);
        Listen(PlayerAccountData.OnUserInventoryChanged, ShowOwnership, Until.Destroyed);
        Listen(PlayerAccountData.OnUserCurrencyChanged, ShowOwnership, Until.Destroyed);
    }

    private void OnSkinSelected(SkinDataAsset? skin)
    {
        m_selectedSkin = skin;
        // Other screens, such as home, select skins too, while this panel isn't visible.
        if (skin is null || skin.CatalogItem.ItemId != m_selectedOffer?.ItemId)
            return;
        (View.heroName.Value, View.heroDescription.Value) = (skin.CatalogItem.DisplayName, skin.CatalogItem.Description);
        View.rarity.Show(skin.SkinData.Rarity);
        View.figure.Show(skin);
        StoreHeroCardView.ShowAbility(skin.BasicAbility, View.heroAbilityAuto, View.abilityAutoImage);
        StoreHeroCardView.ShowAbility(skin.SpecialAbility(0), View.heroAbilityA, View.abilityAImage);
        StoreHeroCardView.ShowAbility(skin.SpecialAbility(1), View.heroAbilityB, View.abilityBImage);

        var stats = skin.Settings.GetStatsForLevel(0);
        View.HeroHealthSlider.Value = stats.MaxHealth.AsFloat / View.MaxHealthSliderValue;
        View.HeroAttackSlider.Value = AttackOf(skin.BasicAbility) / View.MaxAttackSliderValue;
        View.HeroDefenseSlider.Value = stats.Armor.AsFloat / View.MaxDefenseSliderValue;
        View.HeroSpeedSlider.Value = stats.Speed.AsFloat / View.MaxSpeedSliderValue;
        ShowOwnership();
    }

    /// <summary>The damage of one attack at the first level, including all damage over time.</summary>
    private static float AttackOf(AbilityDataAsset? ability)
    {
        if (ability is null)
            return 0;
        var stats = ability.Settings.GetStatsForLevel(0);
        return Math.Max(0, stats.Damage.AsFloat) + stats.OnHitEffects.Sum(static effect => effect.Duration.AsFloat * Math.Max(0, effect.Value.AsFloat));
    }

    private void OnOfferClicked(Offer? offer)
    {
        // A second press on a card selects the purchase button, which keys and gamepad can reach only across other cards.
        if (offer is not null && offer.ItemId == m_selectedSkin?.CatalogItem.ItemId && View.purchaseButton.IsActiveAndEnabled)
            View.purchaseButton.Select();
        m_selectedOffer = offer ?? m_selectedOffer;
    }

    private void ShowOwnership()
    {
        if (m_selectedOffer is not { } offer || offer.ItemId != m_selectedSkin?.CatalogItem.ItemId)
            return;
        var isOwned = PlayerAccountData.Inventory.Has(offer.ItemId);
        View.purchaseButton.SceneObject.SetActive(!isOwned);
        PriceDisplay.Show(offer, isOwned, PlayerAccountData, CurrencyData, View.currencyType, View.priceCounter, View.priceColor);
    }

    private void OnPurchaseClick()
    {
        if (m_selectedSkin is not { } skin || m_selectedOffer is not { } offer || offer.ItemId != skin.CatalogItem.ItemId)
            return;
        MessageManager.ShowMessage(MessageType.SkinPurchase, new SkinPurchaseMessageData
        {
            Offer = offer,
            Title = PurchaseMessageData.ConfirmationTitle,
            Body = skin.CatalogItem.DisplayName,
            SkinDataAsset = skin,
            CurrencyIcon = View.currencyType.Sprite,
            CurrencyValue = $"{offer.Price:N0}",
            SkinRaritySprite = SkinUtils.GetRarityBackgroundSprite(skin.SkinData.Rarity),
            HeroSkinSprite = skin.SkinSprite_256,
            PurchaseCallback = () => OnPurchaseConfirm(offer),
            PurchaseSuccessCallback = OnPurchaseSuccess,
            CloseCallback = () => OnPurchaseClose(offer.ItemId),
        });
    }

    private void OnPurchaseConfirm(Offer offer) => ShopService.MakePurchase(offer.StoreId, offer.ItemId);

    private void OnPurchaseSuccess() => View.purchaseButton.SceneObject.SetActive(false);

    private void OnPurchaseClose(string itemId)
    {
        if (View.purchaseButton.SceneObject.ActiveSelf)
            return;
        View.figure.Play("Flourish");
        onTutorialPurchase.Invoke(itemId);
    }
}
