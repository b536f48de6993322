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
        var shortfall = offer.Price - PlayerAccountData.UserVirtualCurrency.GetValueOrDefault(offer.Currency);
        ConfirmText.Value = $"You require {shortfall} more {CurrencyKeys.StringNameFromKey(offer.Currency)} to purchase {offer.Item?.DisplayName}.";
        if (CurrencyData.TryGetValue(offer.Currency, out var currency))
            CurrencyImage?.Sprite = currency.icon;
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
    }
}
