using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>What a box needs to have an offer bought. The body is the name of what is bought.</summary>
public abstract class PurchaseMessageData : MessageData
{
    public const string ConfirmationTitle = "CONFIRMATION";

    public Offer Offer = null!;

    /// <summary>The price as it is to be read.</summary>
    public string CurrencyValue = "";

    public Action? PurchaseCallback;
    public Action? PurchaseSuccessCallback;
    public Action? PurchaseFailedCallback;
}

/// <summary>A box that asks before an offer is bought, stays until the server has answered, and has the answer told.</summary>
public abstract class PurchaseMessagePrefab : MessagePrefab
{
    /// <summary>Holds {0} where the name goes.</summary>
    public Text ConfirmText = null!;

    public Text? CurrencyValue;
    public Image? CurrencyImage;
    public Button PurchaseButton = null!;

    /// <summary>Shown from the press until the answer.</summary>
    public SceneObject? Waiting;

    private string? confirmFormat;
    private PurchaseMessageData _purchase = null!;

    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        _purchase = (PurchaseMessageData)messageData;
        confirmFormat ??= ConfirmText.Value;
        ConfirmText.Value = string.Format(null, confirmFormat, messageData.Body);
        CurrencyValue?.Value = _purchase.CurrencyValue;
        CurrencyValue?.Color = PriceDisplay.ColorOf(_purchase.Offer, PlayerAccountData, Color.White);
        SetWaiting(false);

        // Every answer hides the box, and that ends the listening.
        Listen(ShopService.Shop.OnPurchase, OnSuccess);
        Listen(ShopService.Shop.OnPurchaseFailure, OnFailed);
        Listen(PurchaseButton.OnClick, Buy);
        Listen(ServerConnection.OnDisconnected, OnLineCut);
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
    }

    protected abstract void LogRefusal(ServiceError error);

    private void Buy()
    {
        var asked = _purchase.Offer;
        if (asked.Type != OfferType.VC)
        {
            Refuse("Only gold and gems buy things in the store.");
            return;
        }
        // The store may have been read anew since, and the player has agreed to this price only.
        if (ShopService.FindOffer(asked.StoreId, asked.ItemId) is not { } offer || (offer.Currency, offer.Price) != (asked.Currency, asked.Price))
        {
            Refuse("This offer has just changed. Nothing has been spent.");
            return;
        }
        SetWaiting(true);
        _purchase.PurchaseCallback?.Invoke();
    }

    private void SetWaiting(bool isWaiting)
    {
        PurchaseButton.Interactable = !isWaiting;
        Waiting?.SetActive(isWaiting);
    }

    // The question may have been answered already; the server tells when it is back.
    private void OnLineCut()
    {
        if (!PurchaseButton.Interactable)
            ConfirmText.Value = $"The connection is lost. What became of “{_purchase.Body}” shows here as soon as it is back. You pay once at most.";
    }

    private void OnSuccess(Offer offer)
    {
        if (!offer.IsEqual(_purchase.Offer))
            return;
        _purchase.PurchaseSuccessCallback?.Invoke();
        SceneObject.SetActive(false);
        MessageManager.ShowMessage(MessageType.Success, new SuccessMessageData
        {
            Title = "Purchase Complete",
            Body = $"Purchase of {_purchase.Body} was successful.",
            CloseCallback = Back,
        });
    }

    private void OnFailed(ServiceError error, Offer offer)
    {
        if (!offer.IsEqual(_purchase.Offer))
            return;
        LogRefusal(error);
        _purchase.PurchaseFailedCallback?.Invoke();
        if (error.Code != ServiceError.InsufficientFunds)
        {
            Refuse(error.Code == ServiceError.ConnectionLost ? "There is no connection to the server. Nothing has been spent." : error.Message);
            return;
        }
        Back();
        MessageManager.ShowMessage(MessageType.NeedFunds, new NeedFundsMessageData { Title = error.Message, Offer = offer });
    }

    private void Refuse(string reason)
    {
        Back();
        MessageManager.ShowError("Purchase Failed", reason);
    }
}
