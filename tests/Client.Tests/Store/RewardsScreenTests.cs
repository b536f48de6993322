using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class RewardsScreenTests : ChestGame
{
    [Fact]
    public void MissionsComeFirstAndChestsKeepTheirOrderWhicheverIsAnsweredFirst()
    {
        SignIn();
        var claims = Get<RequestClaimsTrackerData>();
        var (first, failed, second) = (claims.ClaimChest(0, "First"), claims.ClaimChest(0, "Failed"), claims.ClaimChest(0, null));
        var mission = Get<GameDataManager>().AchievementMissions[2].missionData;
        claims.MissionRewardClaims.Enqueue(new() { Rarity = ChestRarity.Yellow, Data = mission, State = ClaimState.Ready });
        Rewards.OpenScreen();
        second.Fulfil(Gold(3));
        failed.Fail();
        Seconds(1);
        Rewards.OpenScreen();
        Assert.False(Rewards.ScreenIsVisible);

        first.Fulfil(Gold(1, 2));
        WatchToTheEnd();
        Assert.Equal(["500 GOLD", Icons["mortar"].displayName!.ToUpperInvariant(), "1 GOLD", "2 GOLD", "3 GOLD"], Cards);
        Assert.Equal(("CHEST REWARDS", "5 of 5 Rewards"), (Title, Rewards.View.breadcrumbText.Value));
    }

    [Fact]
    public void APressOnAnyDeviceSkipsOneBeatButNeverThePause()
    {
        SignIn();
        Claim("Chest").Fulfil(Gold(1, 2, 3));
        Frames(3);
        Assert.True(ChestIsIn("Land"));
        Tap(Key.Return);
        Assert.True(ChestIsIn("OpenChest"));
        Tap(GamepadButton.South);
        Assert.True(ChestIsIn("OpenedSkip"));

        Click(Rewards.View.continueButton);
        Seconds(0.7f);
        Assert.Empty(Cards);
        Seconds(0.7f);
        Assert.Equal((3, "Continue"), (Cards.Count, Prompt));
        Tap(Key.Escape);
        Assert.Equal("Close", Prompt);

        var closes = 0;
        Rewards.OnCloseRewardScreenEvent.AddListener(() => closes++);
        Tap(Key.Return);
        Assert.Equal(1, closes);
        Assert.Null(Get<IChestAnimator>().GetCurrentChestAnimator());
    }

    [Fact]
    public void ClaimsThatComeDuringARevealOrAtItsEndFollowItAndTheNewestCardsStayInView()
    {
        SignIn();
        Claim("First").Fulfil(Gold(1, 2, 3));
        Until(static () => ChestIsIn("OpenChest"));
        var second = Claim("Second", ChestRarity.Red);
        Seconds(0.2f);
        second.Fulfil(Gold(4, 5));
        Get<OnRequestChestSuccessSignal>().Dispatch([]);
        Frames(2);
        Assert.Equal("Blue", Get<IChestAnimator>().GetCurrentChestAnimator()?.Name);
        Assert.True(Get<IChestAnimator>().GetCurrentChestAnimator()!.IsActiveAndEnabled);

        WatchToTheEnd();
        Claim("Third").Fulfil(Gold(6, 7, 8));
        Frames(2);
        Assert.Equal("Continue", Prompt);
        Tap(Key.Return);
        WatchToTheEnd();
        Assert.Equal(8, Cards.Count);

        var places = Objects.FindAll<RewardAnimation>().Select(static card => ((RectTransform)card.Transform).ScreenRect)
            .OrderBy(static rect => rect.X).ToList();
        Assert.All(places.Zip(places.Skip(1)), static pair => Assert.True(pair.First.Max.X < pair.Second.X));
        Assert.InRange(places[^1].Max.X, Devices.ScreenSize.X * 0.9f, Devices.ScreenSize.X);
    }

    [Fact]
    public void SeasonRewardsAreShownOnceEachAndSurviveAGameKilledMeanwhile()
    {
        Server.Content.Start.Data["PassLevel"] = "1";
        Server.Content.Start.Currencies["GE"] = 5000;
        SignIn();
        Get<ShopService>().MakePurchase("season", "battle_pass");
        Until(static () => Rewards.ScreenIsVisible && Account.PlayerBattlePassRewards.Count == 2);

        Restart();
        Until(static () => Rewards.ScreenIsVisible);
        Rewards.OpenScreen();
        Assert.Equal(("SEASON REWARDS", "1 of 2 Rewards"), (Title, Rewards.View.breadcrumbText.Value));
        Tap(Key.Return);
        Assert.Single(Rewards.View.history.strip.Children);

        // A request that overtakes the deletion must not show the same rewards again.
        Server.Delay = TimeSpan.FromSeconds(1);
        Tap(Key.Return);
        Rewards.OpenScreen();
        Assert.False(Rewards.ScreenIsVisible);

        Server.Delay = TimeSpan.Zero;
        Restart();
        Assert.False(Rewards.ScreenIsVisible);
    }

    [Fact]
    public void RewardsWithoutAClaimFlyOutOfTheOverlaysChestIntoARow()
    {
        SignIn();
        Get<IChestScreenService>().DisplayRewards([new ChestReward { Id = "GO", Value = 5 }, new ChestReward { Id = "GE", Value = 1 }]);
        Seconds(1);
        var row = Objects.FindAll<RewardChestUIAnimator>().Single().GetRewardElements();
        Assert.Equal([("5 Gold", -128f), ("1 Gem", 128f)], row.Select(static item => (item.displayText!.Value, item.rectTransform.AnchoredPosition.X)));
        Assert.True(ChestIsIn("OpenChest"));

        Tap(Key.Return);
        Assert.False(Shows("5 Gold"));
        Assert.Null(Get<IChestAnimator>().GetCurrentChestAnimator());
    }

    [Fact]
    public void EverythingThatAChestOrThePassCanGiveHasANameAndAPicture()
    {
        SignIn();
        string[] tables = ["DailyChestRewardTable", "BattleChestRewardTable", "WatchAdsRewardTable"];
        var fromChests = tables.SelectMany(name => Server.Content.RewardTable(name).Rows).SelectMany(static row => row.OneOf).Select(static one => one.Id);
        Assert.NotEmpty(fromChests);
        Assert.All(fromChests.Concat(Server.Content.PassRewards.Select(static reward => reward.ItemID)).Distinct(),
            static id => Assert.True(Icons.Describe(id, 1) is { displayName.Length: > 0, RewardIcon: not null }, id));
    }
}
