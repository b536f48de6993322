using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Tells the player what became of a confirmed purchase, whether its popup is still open by then or not.</summary>
internal sealed class PurchaseAnswer(PurchaseMessageData purchase, Shop shop, MessageManager messages)
{
    public const string FailureTitle = "Purchase Failed";

    public void TellWhenItComes()
    {
        shop.OnPurchase.AddListener(OnSuccess);
        shop.OnPurchaseFailure.AddListener(OnFailed);
    }

    private void OnSuccess(Offer offer)
    {
        if (!IsMeant(offer))
            return;
        purchase.PurchaseSuccessCallback?.Invoke();
        messages.ShowMessage(MessageType.Success, new SuccessMessageData
        {
            Title = "Purchase Complete",
            Body = $"Purchase of {purchase.Body} was successful.",
            CloseCallback = purchase.CloseCallback,
        });
    }

    private void OnFailed(ServiceError error, Offer offer)
    {
        if (!IsMeant(offer))
            return;
        purchase.PurchaseFailedCallback?.Invoke();
        if (error.Code == ServiceError.InsufficientFunds)
            messages.ShowMessage(MessageType.NeedFunds, new NeedFundsMessageData { Title = error.Message, Offer = offer });
        else if (error.Code == ServiceError.ConnectionLost)
            messages.ShowError(FailureTitle, "There is no connection to the server. Nothing has been spent.");
        else
            messages.ShowError(FailureTitle, error.Message);
    }

    private bool IsMeant(Offer offer)
    {
        if (!offer.IsEqual(purchase.Offer))
            return false;
        shop.OnPurchase.RemoveListener(OnSuccess);
        shop.OnPurchaseFailure.RemoveListener(OnFailed);
        return true;
    }
}
