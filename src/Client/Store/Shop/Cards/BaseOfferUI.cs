using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.signal;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The player has pressed the card of this offer.</summary>
public sealed class OfferClickedSignal : Signal<Offer?>;

/// <summary>A card that shows one offer with its price, and hides when it has none.</summary>
public abstract class BaseOfferUI : InjectedLoader
{
    /// <summary>Null for a card that can't be pressed.</summary>
    public Button? button;

    public Image? currencyType;
    public InterpelatedTextCounter? priceCounter;
    public Color priceColor = Color.White;

    private Offer? m_offer;

    [Inject] public OfferClickedSignal OfferClickedSignal { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public CurrencyData CurrencyData { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    public Offer? Offer
    {
        get => m_offer;
        set
        {
            m_offer = value;
            WhenInjected(Refresh, isShown: false);
        }
    }

    public virtual bool IsOwned => m_offer is not null && PlayerAccountData.Inventory.Has(m_offer.ItemId);

    /// <summary>Takes the offer and appears; without one it hides.</summary>
    public void Show(Offer? offer)
    {
        m_offer = offer;
        SceneObject.SetActive(offer is not null);
        WhenInjected(Refresh, isShown: false);
    }

    public virtual void OnClick() => OfferClickedSignal.Dispatch(m_offer);

    protected abstract void SetupCard(Offer offer);

    protected override void OnCreated()
    {
        base.OnCreated();
        if (button is not null)
            Listen(button.OnClick, () => WhenInjected(OnClick, isShown: false), Until.Destroyed);
    }

    protected override void OnInjected()
    {
        base.OnInjected();
        Listen(PlayerAccountData.OnUserCurrencyChanged, ShowPrice, Until.Destroyed);
    }

    /// <summary>Opens the popup in which the player confirms the purchase of this offer.</summary>
    /// <param name="priceText">Null stands for the price with the name of its currency.</param>
    protected void AskToBuy(Sprite? picture, string? priceText = null, Text? emoteText = null)
    {
        if (m_offer is not { Item: { } item } offer)
            return;
        MessageManager.ShowMessage(MessageType.ItemPurchase, new ItemPurchaseMessageData
        {
            Offer = offer,
            Title = PurchaseMessageData.ConfirmationTitle,
            Body = item.DisplayName,
            CurrencyType = offer.Currency,
            CurrencyValue = priceText ?? $"{offer.Price:N0} {CurrencyKeys.StringNameFromKey(offer.Currency)}",
            ItemSprite = picture,
            ItemSpriteUrl = item.ItemImageUrl,
            emoteText = emoteText,
            PurchaseCallback = () => OnPurchaseConfirmed(offer),
        });
    }

    private void OnPurchaseConfirmed(Offer offer) => ShopService.MakePurchase(offer.StoreId, offer.ItemId);

    private void Refresh()
    {
        if (m_offer is null)
        {
            SceneObject.SetActive(false);
            return;
        }
        SetupCard(m_offer);
        ShowPrice();
    }

    private void ShowPrice()
    {
        if (m_offer is not null)
            PriceDisplay.Show(m_offer, IsOwned, PlayerAccountData, CurrencyData, currencyType, priceCounter, priceColor);
    }
}
