using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

/// <summary>Store, season and missions by keys alone and by gamepad alone.</summary>
public sealed class WithoutAMouseTests : ChestGame
{
    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void EveryPageOfTheStoreSellsItsFarthestOffer(PlayedWith device)
    {
        (Server.Content.Start.Currencies["GO"], Server.Content.Start.Currencies["GE"], Device) = (9000, 900, device);
        SignIn();
        Press("Navigation/Store");
        Seconds(0.3f);
        Buy(CardOf("loading_nexus"));
        Buy(CardOf("global-pulse"));
        Press("Tabs/Heroes");
        Press(CardOf("tracker-arctic"));
        Buy(Find("Preview/Buy")!);
        Press("Tabs/GoldGems");
        Buy(CardOf("gem_case"));
        Press("Tabs/SeasonPass");
        Buy(Find("SeasonPassPage/Buy")!);
        Assert.All(["loading_nexus", "global-pulse", "tracker-arctic", "battle_pass"], static id => Assert.True(Account.Inventory.Has(id), id));

        Press("Tabs/WatchAd");
        Press(Objects.Find<AdsView>()!.ShowAdButton);
        Seconds(1);
        GoBack();
        Seconds(1);
        GoBack();
        Until(static () => IsHome, 2);
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void TheSeasonTurnsItsPagesAndLeadsToThePass(PlayedWith device)
    {
        Device = device;
        SignIn();
        Press("Navigation/Season");
        Press("PassTab");
        Press("Levels/Next");
        Seconds(0.5f);
        Assert.Equal(1, Objects.Find<BattlePassView>()!.PagedView.CurrentPage);
        Press("ChallengesTab");
        Press("Weekly/Buy");
        Assert.NotNull(Find("Store/SeasonPassPage"));
        Press("Navigation/Season");
        GoBack();
        Until(static () => IsHome, 2);
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void ALessonIsReadAndCollectedALockedChestLookedIntoAndATierChosen(PlayedWith device)
    {
        Device = device;
        SignIn();
        Press("Next/Tier");
        Press(RowOf("rank-thornmaw").ChestButton);
        Assert.True(Shows("Thornmaw CHEST"));
        GoBack();
        Press(RowOf("field-guide").MissionButton);
        while (Find("Slides/Next") is not null)
            Press("Slides/Next");
        Press("Slides/Exit");
        Press(RowOf("field-guide").MissionButton);
        WatchToTheEnd();
        Press(Rewards.View.continueButton);
        Press(RowOf("rank-hatchling").MissionButton);
        Until(static () => IsHome, 2);
        Assert.Equal((1600, 1), (Account.BalanceOf("GO"), Server.CountRequests("UpdateIndividualRank")));
    }

    private void Buy(Component control)
    {
        Press(control);
        Press("Buttons/Buy");
        Press("Success/Close");
    }
}
