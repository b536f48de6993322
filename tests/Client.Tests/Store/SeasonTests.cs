using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class SeasonTests : ChestGame
{
    private static SeasonPassMenuWidgetView Widget => Objects.Find<SeasonPassMenuWidgetView>()!;

    private static List<string> Rows => [.. Objects.FindAll<ChallengeItem>().Select(static row => row.Description.Value)];

    [Fact]
    public void BuyingThePassUnlocksItsTrackAndPaysTheLevelsReached()
    {
        var start = Server.Content.Start;
        (start.Data["PassLevel"], start.Data["StarCount"], start.Currencies["GE"]) = ("2", "13", 450);
        Server.Content.PassRewards.RemoveAll(static reward => reward.Type == "standard" && reward.PassLevel is < 3 or > 20);
        SignIn();
        Assert.Equal("13/10", Widget.rewardSlice.progressText.Value);
        Assert.NotNull(Find("Navigation/Season/Dot"));

        Click("Right/Pass");
        Seconds(0.5f);
        var pass = Objects.Find<BattlePassView>()!;
        Assert.Equal((6, "02", "3 / 10"), (pass.PagedView.PageCount, pass.Tier.Value, pass.TierProgressAmount.Value));
        Assert.Equal((30, 20),
            (Levels().Count(static level => level.Battle.Lock.ActiveSelf), Levels().Count(static level => level.Standard.IsActiveAndEnabled)));

        Click("Tracks/Buy");
        Click("SeasonPassPage/Buy");
        Answer("Buttons/Buy");
        Until(static () => Find("Success/Close") is not null);
        Seconds(1);
        Assert.False(Rewards.ScreenIsVisible);
        Answer("Success/Close");
        Until(static () => Title == "SEASON REWARDS");
        for (var press = 0; press < 10 && Rewards.IsBusy; press++)
            Click(Rewards.View.continueButton);
        Assert.Equal((20, 1900), (Account.BalanceOf("GE"), Account.BalanceOf("GO")));

        Click("Navigation/Season");
        Click("PassTab");
        Assert.DoesNotContain(Levels(), static level => level.Battle.Lock.ActiveSelf);
        Assert.Equal(2, Levels().Count(static level => level.Battle.Collected.ActiveSelf));
        Restart();
        Assert.Equal((false, 1900), (Rewards.IsBusy, Account.BalanceOf("GO")));

        static List<PassLevelRewardView> Levels() => Objects.FindAll<PassLevelRewardView>();
    }

    [Fact]
    public void ALevelWhoseSkinIsOwnedPaysItsPriceAndSaysSo()
    {
        var start = Server.Content.Start;
        (start.Data["PassLevel"], start.Currencies["GE"]) = ("5", 450);
        start.Items.Add("tracker-arctic");
        Server.Content.PassRewards.RemoveAll(static reward => reward.ItemID != "tracker-arctic");
        SignIn();
        Get<ShopService>().MakePurchase("season", "battle_pass");
        Until(static () => Shows("You own “Arctic Juno” already") && Shows("150 Gems"));
        Until(static () => Account.BalanceOf("GE") == 150);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANewSeasonBeginsWithoutLevelStarsOrPassAndOnlyOnce(bool isMenuOpen)
    {
        var start = Server.Content.Start;
        (start.Data["PassLevel"], start.Data["StarCount"], start.Currencies["GE"]) = ("30", "4", 900);
        Server.Content.PassRewards.ForEach(static reward => reward.Season = 2);
        start.Items.Add("battle_pass");
        SignIn();
        if (!isMenuOpen)
            Quit();
        Server.Stop();
        Server.Content.TitleData["SeasonId"] = "2";
        Server.Start();
        if (isMenuOpen)
            Until(static () => Get<TitleData>().SeasonId == 2);
        else
            SignIn();
        Assert.Equal((0, 0, false, 1500), (Account.PassLevel, Account.StarCount, Account.HasBattlePass, Account.BalanceOf("GO")));

        Get<ShopService>().MakePurchase("season", "battle_pass");
        Until(static () => Account.HasBattlePass);
        Restart();
        Assert.True(Account.HasBattlePass);
    }

    [Fact]
    public void OnlyWeeksThatHaveBegunCanBeChosenAndRowsKeepNothingOfAnother()
    {
        var challenges = Server.Content.Challenges;
        challenges.RemoveAll(static challenge => challenge.Week == 1 && challenge.Key != "characterUsed");
        SignIn();
        Server.Clock.Advance(TimeSpan.FromDays(8));
        Restart();
        Click("Right/Challenges");
        Seconds(0.5f);
        var weeks = Objects.Find<ChallengesView>()!.WeeklyTiers;
        Assert.Equal([true, true, false, false, false, false], weeks.Select(static week => week.TierToggle.Interactable));
        Assert.Equal(challenges.Where(static challenge => challenge.Week == 2)
            .Select(static challenge => challenge.ChallengeDescription).Order(), Rows.Order());

        Click(weeks[0]);
        Assert.Equal(["Play 3 matches"], Rows);
        Tap(Key.Escape);
        Assert.True(Windows.IsActive("Header"));
        Assert.NotNull(Find("Next/Battle"));
    }

    [Fact]
    public void AfterTheLastWeekHomeListsWhatIsLeftOfAllWeeksUntilTheSeasonIsDone()
    {
        SignIn();
        Server.Clock.Advance(TimeSpan.FromDays(200));
        Restart();
        Assert.Contains("ALL WEEKS", Widget.challengeWeekText.Value);
        var free = Server.Content.Challenges.FindAll(static challenge => challenge.Type == "standard");
        Assert.Equal(free.Take(6).Select(static challenge => challenge.ChallengeDescription),
            Objects.FindAll<ChallengeSlice>().Select(static slice => slice.descriptionText.Value));
        Click("Right/Challenges");
        Seconds(0.5f);
        Assert.True(Objects.Find<ChallengesView>()!.WeeklyTiers[^1].TierToggle.IsOn);
        Tap(Key.Escape);

        Account.SetPlayerChallengesProgress(free.Select(static challenge => Progress(challenge, challenge.KeyMax)));
        Frames(2);
        Assert.True(Shows("The season's challenges are done."));
    }

    [Fact]
    public void AWeekWithoutATabLeavesTheChosenWeekOnShow()
    {
        Server.Content.Challenges[^1].Week = 7;
        SignIn();
        Server.Clock.Advance(TimeSpan.FromDays(43));
        Restart();
        Assert.Equal(7, Account.WeekId);

        Click("Right/Challenges");
        Seconds(0.5f);
        Assert.True(Objects.Find<ChallengesView>()!.WeeklyTiers[0].TierToggle.IsOn);
        Assert.NotEmpty(Rows);
    }

    [Fact]
    public void ThePanelAtHomeShowsWhatIsOpenAndInvitesToThePassWhenNothingIs()
    {
        SignIn();
        var week = Server.Content.Challenges.FindAll(static challenge => challenge is { Week: 1, Type: "standard" });
        Assert.Equal((2, true), (Widget.ChallengePagedView.PageCount, Widget.ChallengePagedView.AutomaticPaging));

        Account.SetPlayerChallengesProgress([.. week.Skip(1).Select(static challenge => Progress(challenge, challenge.KeyMax)), Progress(week[0], 43)]);
        var slice = Assert.Single(Objects.FindAll<ChallengeSlice>());
        Assert.Equal(($"43/{week[0].KeyMax}", false), (slice.progressText.Value, Widget.ChallengePagedView.AutomaticPaging));

        Account.SetPlayerChallengesProgress(week.Select(static challenge => Progress(challenge, challenge.KeyMax)));
        Frames(2);
        Click(Widget.SeasonPassButton);
        Assert.NotNull(Find("Store/SeasonPassPage"));

        Click("Navigation/Season");
        Assert.Equal(1, Objects.Find<HasSpecificChallengeRewardCanvasGroupHandler>()!.GetComponent<CanvasGroup>()!.Alpha);
    }

    private static ChallengeProgress Progress(Challenge challenge, int amount) =>
        new() { Key = challenge.Key, Season = challenge.Season, Type = challenge.Type, Week = challenge.Week, Amount = amount };
}
