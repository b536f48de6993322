using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A promotion as the body of a news item describes it.</summary>
public sealed class PromotionTitleMessageData
{
    public string NewsId = "";
    public string StoreId = "";
    public string ItemId = "";
    public string ItemIdValidator = "";
    public string Title = "";
    public string Description = "";
    public string PackageContents = "";
    public string PriceText = "";
    public double Price;
    public string PurchaseLabel = "";
    public string PromoImageKey = "";
    public string BackgroundImageKey = "";
    public string BurstPromoKey = "";

    /// <summary>The end of the promotion, as players read it.</summary>
    public string ExpireDate = "";

    /// <summary>The first day without the promotion, as month/day/year.</summary>
    public string ExpireDateIsolated = "";

    public string Ability1 = "";
    public string Ability2 = "";
    public string Ability3 = "";
    public bool IsModal;
    public string DestinationScreen = "";
    public string DestinationSubScreen = "";

    /// <summary>"has item", or empty for a promotion without a condition.</summary>
    public string ShowConditionType = "";

    /// <summary>The id of the item.</summary>
    public string ShowCondition = "";

    /// <summary>"true" for those who own it, "false" for those who don't.</summary>
    public string ShowConditionValue = "";
}

/// <summary>What the promotion popup shows. A picture that the game doesn't have is null.</summary>
public sealed class PromotionMessageData : MessageData
{
    public string NewsId = "";
    public string StoreId = "";
    public string ItemId = "";
    public string ItemIdValidator = "";

    /// <summary>What the package holds.</summary>
    public string Description = "";

    public double Price;
    public string PriceText = "";
    public string PurchaseLabel = "";
    public Sprite? PromoImageSprite;
    public Sprite? BackgroundImageSprite;
    public Sprite? BurstPromoSprite;
    public string ExpireDate = "";
    public string Ability1 = "";
    public string Ability2 = "";
    public string Ability3 = "";
    public bool IsModal;
    public string DestinationScreen = "";
    public string DestinationSubScreen = "";
    public string ShowConditionType = "";
    public string ShowCondition = "";
    public string ShowConditionValue = "";

    public static PromotionMessageData From(PromotionTitleMessageData news) => new()
    {
        Title = news.Title,
        Body = news.Description,
        NewsId = news.NewsId,
        StoreId = news.StoreId,
        ItemId = news.ItemId,
        ItemIdValidator = news.ItemIdValidator,
        Description = news.PackageContents,
        Price = news.Price,
        PriceText = news.PriceText,
        PurchaseLabel = news.PurchaseLabel,
        PromoImageSprite = Picture(news.PromoImageKey),
        BackgroundImageSprite = Picture(news.BackgroundImageKey),
        BurstPromoSprite = Picture(news.BurstPromoKey),
        ExpireDate = news.ExpireDate,
        Ability1 = news.Ability1,
        Ability2 = news.Ability2,
        Ability3 = news.Ability3,
        IsModal = news.IsModal,
        DestinationScreen = news.DestinationScreen,
        DestinationSubScreen = news.DestinationSubScreen,
        ShowConditionType = news.ShowConditionType,
        ShowCondition = news.ShowCondition,
        ShowConditionValue = news.ShowConditionValue,
    };

    private static Sprite? Picture(string? key) => string.IsNullOrEmpty(key) ? null : Resources.Load<Sprite>(key);
}
