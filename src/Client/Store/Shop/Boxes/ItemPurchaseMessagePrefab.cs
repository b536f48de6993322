using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>An item, a pack or a bundle that is about to be bought.</summary>
public sealed class ItemPurchaseMessageData : PurchaseMessageData
{
    public Sprite? ItemSprite;

    /// <summary>Where the picture is found when there is no <see cref="ItemSprite"/>.</summary>
    public string ItemSpriteUrl = "";

    /// <summary>The words of an emote. The popup copies them with their font and colours.</summary>
    public Text? emoteText;

    /// <summary>The code of the price's currency.</summary>
    public string CurrencyType = "";
}

/// <summary>Confirms the purchase of all but skins.</summary>
public sealed class ItemPurchaseMessagePrefab : PurchaseMessagePrefab
{
    public Image? ItemImage;
    public Text? itemText;

    [Inject] public CurrencyData CurrencyData { get; set; } = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        var item = (ItemPurchaseMessageData)messageData;
        CurrencyImage.ShowPicture(CurrencyData.TryGetValue(item.CurrencyType, out var currency) ? currency.icon : null);
        ItemImage.ShowPicture(item.ItemSprite ?? (item.ItemSpriteUrl == "" ? null : ResourceLoaderService.Load<Sprite>(item.ItemSpriteUrl)));
        itemText?.SceneObject.SetActive(item.emoteText is not null);
        if (itemText is not null && item.emoteText is { } words)
            CopyWords(words, itemText);
        base.SetData(messageData, CloseMessage);
    }

    protected override void LogRefusal(ServiceError error)
    {
        if (error.Code != ServiceError.InsufficientFunds)
            Log.Warning($"Unhandled Failed Purchase Case. Purchase error code: {error.Code}");
    }

    private static void CopyWords(Text from, Text to)
    {
        (to.Value, to.Font, to.Color, to.Align) = (from.Value, from.Font, from.Color, from.Align);
        (to.Gradient, to.UseGradient, to.Wrap) = (from.Gradient, from.UseGradient, from.Wrap);
    }
}
