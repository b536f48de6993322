using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>What the popup of a purchase needs. The body is the name of what is bought.</summary>
public abstract class PurchaseMessageData : MessageData
{
    public const string ConfirmationTitle = "CONFIRMATION";

    public Offer Offer = null!;

    /// <summary>The price as the player reads it.</summary>
    public string CurrencyValue = "";

    public Action? PurchaseCallback;
    public Action? PurchaseSuccessCallback;
    public Action? PurchaseFailedCallback;
}

/// <summary>
/// A popup that asks before an offer is bought, and stays until the server has answered. The player may close it earlier, and is
/// told the answer all the same.
/// </summary>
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
        CurrencyValue?.Value = _purchase.CurrencyValue;
        CurrencyValue?.Color = PriceDisplay.ColorOf(_purchase.Offer, PlayerAccountData, Color.White);
        // The same purchase may have been confirmed in an earlier popup, and still be unanswered.
        var isAnswerDue = ShopService.Shop.IsBuying(_purchase.Offer);
        SetWaiting(isAnswerDue);
        if (!isAnswerDue)
            ConfirmText.Value = string.Format(null, confirmFormat, messageData.Body);
        else if (ServerConnection.IsSignedIn)
            ConfirmText.Value = $"“{_purchase.Body}” is being bought.";
        else
            OnLineCut();

        // Every answer hides the popup, which ends this listening.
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
        new PurchaseAnswer(_purchase, ShopService.Shop, MessageManager).TellWhenItComes();
        _purchase.PurchaseCallback?.Invoke();
    }

    // What has been confirmed can't be cancelled any more.
    private void SetWaiting(bool isWaiting)
    {
        PurchaseButton.Interactable = !isWaiting;
        Waiting?.SetActive(isWaiting);
        CloseButton?.Label = isWaiting ? "Close" : "Cancel";
    }

    // The server may have carried out the purchase already. The player learns that when the connection is back.
    private void OnLineCut()
    {
        if (!PurchaseButton.Interactable)
            ConfirmText.Value = $"The connection is lost. You will be told what became of “{_purchase.Body}” as soon as it is back. You pay once at most.";
    }

    private void OnSuccess(Offer offer)
    {
        // Doesn't press the close button, which would call the CloseCallback before the player has read the message of success.
        if (offer.IsEqual(_purchase.Offer))
            MessageManager.CloseMessage(SceneObject);
    }

    private void OnFailed(ServiceError error, Offer offer)
    {
        if (!offer.IsEqual(_purchase.Offer))
            return;
        LogRefusal(error);
        Back();
    }

    private void Refuse(string reason)
    {
        Back();
        MessageManager.ShowError(PurchaseAnswer.FailureTitle, reason);
    }
}
