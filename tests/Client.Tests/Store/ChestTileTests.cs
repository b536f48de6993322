using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class ChestTileTests : ChestGame
{
    private static bool IsOn(string tile) => Find(tile)!.GetComponent<Button>()!.Interactable;

    private static string TextOf(string path) => Find(path)!.GetComponent<Text>()!.Value;

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    [InlineData(-3)]
    public void TheDailyChestPaysWhatItsCardsShowAndItsCountdownFollowsTheServersClock(int hoursAhead)
    {
        Server.Lead = TimeSpan.FromHours(hoursAhead);
        SignIn();
        var gold = Account.BalanceOf("GO");
        Assert.Equal("Collect", TextOf("DailyChest/Line"));

        Click("DailyChest");
        Until(static () => ChestIsIn("Land"));
        Until(static () => ChestIsIn("OpenChest"));
        WatchToTheEnd();
        Assert.Equal("Daily Chest Rewards", Title);
        Assert.Equal($"{Account.BalanceOf("GO") - gold} GOLD", Cards[0]);
        CloseRewards();
        Assert.StartsWith("19:59:", TextOf("DailyChest/Line"));

        Server.Clock.Advance(TimeSpan.FromHours(5));
        Restart();
        Assert.StartsWith("14:59:", TextOf("DailyChest/Line"));
        Assert.False(IsOn("DailyChest"));

        Server.Clock.Advance(TimeSpan.FromHours(15));
        Frames(2);
        Assert.Equal("Collect", TextOf("DailyChest/Line"));
        Assert.True(IsOn("DailyChest"));
    }

    [Fact]
    public void ADailyChestPressedTwiceIsAskedForOnceAndAGameKilledMeanwhileKeepsItsGold()
    {
        SignIn();
        var gold = Account.BalanceOf("GO");
        Server.IsSilent = true;
        Click("DailyChest");
        Click("DailyChest");
        Assert.Equal(1, Server.CountRequests("RequestDailyChest"));

        Quit();
        Server.IsSilent = false;
        SignIn();
        Assert.True(Account.BalanceOf("GO") > gold);
        Assert.False(IsOn("DailyChest"));
    }

    [Theory]
    [InlineData("DailyChest")]
    [InlineData("BattleChest")]
    public void AChestThatIsRefusedSaysSoAndCanBeOpenedAgain(string tile)
    {
        Server.Content.Start.Currencies["BT"] = 10;
        SignIn();
        Server.Refused.Add($"Request{tile}");
        Click(tile);
        Until(static () => Shows("The chest stays closed"));
        Until(() => IsOn(tile) && !Rewards.IsBusy);
        Assert.False(Shows("Fetching your chest"));

        Server.Refused.Clear();
        Answer("Error/Close");
        Click(tile);
        CloseRewards();
        Errors.Clear();
    }

    [Theory]
    [InlineData("DailyChest")]
    [InlineData("BattleChest")]
    public void AChestWhoseAnswerIsLostOpensWhenTheServerIsBack(string tile)
    {
        Server.Content.Start.Currencies["BT"] = 10;
        SignIn();
        Server.IsSilent = true;
        Click(tile);
        Frames(5);
        Server.Stop();
        Until(static () => Shows("Your chest is safe."));
        Assert.False(Shows("Fetching your chest"));

        Server.IsSilent = false;
        Server.Start();
        CloseRewards();
        var gold = Account.BalanceOf("GO");
        Restart();
        Assert.Equal((gold, false), (Account.BalanceOf("GO"), IsOn(tile)));
    }

    [Theory]
    [InlineData(9, false)]
    [InlineData(10, true)]
    public void TheBattleChestNeedsAllItsTokens(int tokens, bool isOn)
    {
        Server.Content.Start.Currencies["BT"] = tokens;
        SignIn();
        Assert.Equal($"{tokens}/10", TextOf("BattleChest/Amount"));
        Assert.Equal(isOn, IsOn("BattleChest"));
        Assert.Equal(isOn, Find("BattleChest/Dot") is not null);
    }

    [Fact]
    public void ABattleChestCostsItsTokensAndItsItemIsOwnedAtOnce()
    {
        Server.Content.Start.Currencies["BT"] = 12;
        FillBattleChestWith(new() { Type = RewardType.Item, Id = "tracker-arctic" });
        SignIn();
        Click("BattleChest");
        WatchToTheEnd();
        Assert.Equal([Icons["tracker-arctic"].displayName!.ToUpperInvariant()], Cards);
        Assert.True(Account.Inventory.Has("tracker-arctic"));
        Assert.Equal("2/10", TextOf("BattleChest/Amount"));
    }

    [Fact]
    public void ChestsAskedForQuicklyAreRevealedInOrderAndADoublePressOpensOne()
    {
        Server.Content.Start.Currencies["BT"] = 20;
        FillBattleChestWith(new() { Id = "GO", Value = 7 });
        SignIn();
        Server.Delay = TimeSpan.FromSeconds(1);
        Click("BattleChest");
        Click("BattleChest");
        Click("DailyChest");
        Assert.True(Shows("Fetching your chest"));

        Until(static () => Rewards.ScreenIsVisible);
        Assert.Equal("Battle Chest Rewards", Title);
        WatchToTheEnd();
        Assert.Equal("Daily Chest Rewards", Title);
        Assert.Equal(1, Server.CountRequests("RequestBattleChest"));
        Assert.Equal("3 of 3 Rewards", Rewards.View.breadcrumbText.Value);
        Assert.Equal("7 GOLD", Cards[0]);
        CloseRewards();
    }

    [Fact]
    public void TheTierChestListsWhatTheServerPays()
    {
        SignIn();
        var panel = Resources.Load<TierChestView>("menus/chests/TierChest")!.Instantiate(Find("Windows"));
        Frames(1);
        Assert.Equal("Hatchling CHEST", panel.textChest.Value);
        panel.ShowTier(3);
        Assert.Equal(["500", Icons["mortar"].displayName], panel.SceneObject.GetComponentsInChildren<TierRewardView>()
            .Select(static line => line.textDisplayName.Value));
    }

    private void FillBattleChestWith(RewardChoice only) => Server.Content.RewardTable("BattleChestRewardTable").Rows = [new() { OneOf = [only] }];
}
