using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Shows the promotion that stands in the server's news, at most once for each visit to the menu.</summary>
/// <param name="mayShow">False while a popup would be in the way, such as when a match is being entered.</param>
public sealed class Promotions(PlayerAccountData account, MessageManager messages, Func<bool> mayShow)
{
    private bool promoShownThisSession;

    /// <summary>The first moment without the promotion; null when the date can't be read.</summary>
    public static DateTime? ExpiryOf(PromotionTitleMessageData promotion) =>
        DateTime.TryParse($"{promotion.ExpireDateIsolated}", CultureInfo.InvariantCulture, out var expiry) ? expiry.Date : null;

    /// <summary>Why this player may not see a promotion today; null if they may.</summary>
    public static string? Refusal(PromotionTitleMessageData promotion, DateTime utcNow, Predicate<string> owns)
    {
        if (!(utcNow <= ExpiryOf(promotion)))
            return "Promo not allowed";
        if (promotion.ShowConditionType != "has item")
            return null;
        if (string.IsNullOrEmpty(promotion.ShowCondition))
        {
            Log.Error("A ShowConditionType was specified but no ShowCondition was provided. This was likely in error. Ignoring the condition for now...");
            return null;
        }
        return (promotion.ShowConditionValue, owns(promotion.ShowCondition)) switch
        {
            ("true", false) => $"Promo Not Allowed; missing required item for this condition: \"{promotion.ShowCondition}\"",
            ("false", true) => $"Promo Not Allowed; has forbidden item for this condition: \"{promotion.ShowCondition}\"",
            _ => null,
        };
    }

    /// <summary>Fetches the news. Failures are only logged, because players need not know of them.</summary>
    public void Offer()
    {
        if (promoShownThisSession)
            return;
        PromiseCloudScript.Call<TitleNewsResult>("GetTitleNews")
            .Then(result => Consider(result.News.Where(static item => item.Timestamp.ToUniversalTime() <= ServerConnection.Require().UtcNow)))
            .Done(rejected: static refusal => Log.Information(refusal.Message));
    }

    /// <summary>Null for news that can't be read, so that the next one is considered.</summary>
    private static PromotionTitleMessageData? Read(TitleNewsItem news)
    {
        try
        {
            var promotion = Json.Read<PromotionTitleMessageData>(news.Body);
            promotion?.NewsId = news.NewsId;
            return promotion;
        }
        catch (FormatException fault)
        {
            Log.Warning($"The news '{news.NewsId}' can't be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>Shows the first promotion that this player may see.</summary>
    private Promise Consider(IEnumerable<TitleNewsItem> news)
    {
        var now = ServerConnection.Require().UtcNow;
        var promotion = news.Select(Read).FirstOrDefault(item => item is not null && Refusal(item, now, account.Inventory.Has) is null);
        if (promotion is null)
            return Promise.Resolved();
        return AskServer(promotion).Then(() =>
        {
            // Two visits to the home screen may both have asked the server before the first answer came.
            if (promoShownThisSession)
                return;
            promoShownThisSession = true;
            ShowAfterRewards(PromotionMessageData.From(promotion));
        });
    }

    // A match often ends with a new level of the season, whose reveal comes first.
    private void ShowAfterRewards(PromotionMessageData promotion)
    {
        var rewards = MainRewardsScreenMediator.Instance;
        if (rewards is { ScreenIsVisible: true })
            rewards.OnCloseRewardScreenEvent.AddListener(Show);
        else
            Show();

        void Show()
        {
            rewards?.OnCloseRewardScreenEvent.RemoveListener(Show);
            if (mayShow())
                messages.ShowMessage(MessageType.Promotion, promotion);
        }
    }

    private static Promise AskServer(PromotionTitleMessageData promotion)
    {
        var request = new PromotionRequest { NewsId = promotion.NewsId };
        return PromiseCloudScript.RunScript<Dictionary<string, bool>>("CheckIfAllowedPromo", request).Then(static answer =>
            answer?.GetValueOrDefault("success") == true ? Promise.Resolved() : Promise.Rejected(new InvalidOperationException("Promo not allowed")));
    }
}
