using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A hero or a skin that is about to be bought.</summary>
public sealed class SkinPurchaseMessageData : PurchaseMessageData
{
    public Sprite? SkinRaritySprite;
    public Sprite? HeroSkinSprite;
    public Sprite? CurrencyIcon;
    public SkinDataAsset? SkinDataAsset;
}

/// <summary>Confirms the purchase of a hero or a skin.</summary>
public sealed class SkinPurchaseMessagePrefab : PurchaseMessagePrefab
{
    public Image SkinRarityImage = null!;
    public Image HeroSkinImage = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        var skin = (SkinPurchaseMessageData)messageData;
        CurrencyImage.ShowPicture(skin.CurrencyIcon);
        SkinRarityImage.ShowPicture(skin.SkinRaritySprite);
        HeroSkinImage.ShowPicture(skin.HeroSkinSprite);
        base.SetData(messageData, CloseMessage);
    }

    protected override void LogRefusal(ServiceError error) => Log.Warning("Skin Purchase Failed");
}
