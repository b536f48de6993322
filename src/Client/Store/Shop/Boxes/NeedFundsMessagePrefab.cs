using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>An offer that the player could not pay for.</summary>
public sealed class NeedFundsMessageData : MessageData
{
    public Offer Offer = null!;
}

/// <summary>Tells how much is missing, by the balance that the server has confirmed.</summary>
public sealed class NeedFundsMessagePrefab : MessagePrefab
{
    public Text ConfirmText = null!;
    public Image? CurrencyImage;

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public CurrencyData CurrencyData { get; set; } = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        var offer = ((NeedFundsMessageData)messageData).Offer;
        ShowShortfall(offer);
        // After a refusal the balance is read anew.
        Listen(PlayerAccountData.OnUserCurrencyChanged, () => ShowShortfall(offer));
        if (CurrencyData.TryGetValue(offer.Currency, out var currency))
            CurrencyImage?.Sprite = currency.icon;
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
    }

    /// <summary>Says nothing as long as the balance known here would be enough, because another machine has spent from it.</summary>
    private void ShowShortfall(Offer offer)
    {
        var shortfall = offer.Price - PlayerAccountData.UserVirtualCurrency.GetValueOrDefault(offer.Currency);
        ConfirmText.Value = shortfall > 0
            ? $"You require {shortfall} more {CurrencyKeys.StringNameFromKey(offer.Currency)} to purchase {offer.Item?.DisplayName}."
            : "";
    }
}
