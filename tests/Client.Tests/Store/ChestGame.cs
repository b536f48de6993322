using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

/// <summary>A signed-in game, with what tests of chests and rewards look at.</summary>
public abstract class ChestGame : SteeredGame
{
    protected static MainRewardsScreenMediator Rewards => MainRewardsScreenMediator.Instance!;

    protected static string Title => Rewards.View.screenTitleText.Value;

    protected static string Prompt => Rewards.View.inputPromptText.Value;

    protected static RewardIconDictionary Icons => Rewards.ChestIconMap;

    /// <summary>The words on the cards, in the order in which they were dealt.</summary>
    protected static List<string> Cards =>
        [.. Rewards.View.VirtualCurrencyUILoader.Transform.Children.Reverse().Select(static card => card.GetComponent<RewardAnimation>()!.titleText.Value)];

    protected static BaseOfferUI CardOf(string itemId) =>
        Objects.FindAll<BaseOfferUI>().First(card => card.Offer?.ItemId == itemId && card.button is not null);

    protected static MissionScreenListElement RowOf(string guid) => Objects.FindAll<MissionScreenListElement>().Single(row => row.guid == guid);

    protected static bool ChestIsIn(string state) => Get<IChestAnimator>().GetCurrentChestAnimator()?.GetState().NameHash == Animator.Hash(state);

    protected static void WatchToTheEnd() => Until(static () => Rewards.ScreenIsVisible && Prompt == "Close", 40);

    protected static void CloseRewards()
    {
        WatchToTheEnd();
        Click(Rewards.View.continueButton);
        Assert.False(Rewards.ScreenIsVisible);
    }

    /// <summary>Presses a popup's button once the popup has come to rest.</summary>
    protected static void Answer(string path)
    {
        Until(() => Find(path) is not null, 5, $"'{path}' is on the screen");
        Seconds(0.3f);
        Click(path);
    }

    /// <summary>Queues a chest as the game's screens do.</summary>
    protected static RewardChestClaim Claim(string? title, ChestRarity rarity = ChestRarity.Blue)
    {
        var claim = Get<RequestClaimsTrackerData>().ClaimChest(rarity, title);
        Get<SetRewardScreenVisibleSignal>().Dispatch(true);
        return claim;
    }

    protected static List<ChestRewardItemData> Gold(params int[] amounts) => [.. amounts.Select(static amount => Icons.Describe("GO", amount))];
}
