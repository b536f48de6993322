using Thornmaw.Client.Tests.Store;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class UpgradeTests : ChestGame
{
    private const string Purchase = "PurchaseModUpgrade";

    private static UpgradeStatsView Screen => Objects.Find<UpgradeStatsView>()!;

    private static int Balance => Account.BalanceOf("GO");

    private static string[] ShownRanks => [.. Screen.Rows.Select(static row => row.StatText.Value)];

    [Fact]
    public void ThreeQuickPressesMakeOneRequestAndTheRightTotal()
    {
        Open(gold: 1500);
        Click("Health/Second");
        Assert.Equal(1500 - 240, Balance);
        Click("Attack/First");
        // Somebody else reads the account while the presses wait.
        Await(Account.RefreshPlayerAccountData());
        Click("Health/Third");
        Assert.Equal((1500 - 520, 0), (Balance, Server.CountRequests(Purchase)));
        Assert.Equal(["+3", "0", "+1", "0"], ShownRanks);

        Seconds(2);

        Assert.Equal(1, Server.CountRequests(Purchase));
        Assert.Equal(1, Server.CountRequests("""{"Keys":["healthTable","attackTable","healthTable"],"Values":[2,1,1],"Cost":520}"""));
        Assert.Equal((980, 980, 3, 1), (Balance, Account.UserVirtualCurrency["GO"], Account.Mods.Health, Account.Mods.Attack));
        Assert.Equal(["+3", "0", "+1", "0"], ShownRanks);
    }

    [Fact]
    public void APressIsCarriedOutWhenTheGameIsClosedAtOnce()
    {
        Open(gold: 1500);
        Click("Health/First");
        Restart();
        Assert.Equal((1, 1400), (Account.Mods.Health, Balance));
    }

    [Fact]
    public void UpgradeAllTakesWaitingPressesAlongAndOpensOneChest()
    {
        Open(gold: 4000);
        Click("Speed/Second");
        Server.Delay = TimeSpan.FromSeconds(0.2);
        Click(Screen.UpgradeAllButton);
        Assert.Equal(4000 - 3600, Balance);

        Until(static () => Rewards.ScreenIsVisible);
        Assert.Equal("Level Up Bonus", Title);
        CloseRewards();

        Assert.Equal((2, 1, 1), (Account.Level, Server.CountRequests(Purchase), Server.CountRequests("RequestBattleChest")));
        Assert.Equal(["+5", "+5", "+5", "+5"], ShownRanks);
        Assert.Equal(("2", 300), (Screen.LevelText.Value, Screen.Rows[0].UpgradeButtonsSorted[0].upgradeCostNumber));
        Assert.True(Screen.ChestPicture.ActiveSelf);
    }

    [Fact]
    public void TheChestsOfLevelsBoughtInTheLastMomentWaitForTheNextStart()
    {
        Open(gold: 20_000);
        Server.Refused.Add("RequestBattleChest");
        Click(Screen.UpgradeAllButton);
        Until(static () => Account.Level == 2);
        Seconds(1);
        Click(Screen.UpgradeAllButton);
        Restart();
        Assert.Equal((3, 2), (Account.Level, Account.LevelChestsDue));

        Server.Refused.Clear();
        Restart();
        Until(static () => Account.LevelChestsDue == 0);
        Assert.Equal("Level Up Bonus", Title);
        CloseRewards();
        Restart();
        Assert.Equal((0, false), (Account.LevelChestsDue, Rewards.IsBusy));
        Errors.Clear();
    }

    [Fact]
    public void AFailedPurchaseReturnsTheGoldWithAPopup()
    {
        Open(gold: 500);
        Server.Refused.Add(Purchase);
        Click("Armor/Fourth");
        Assert.Equal(500, Balance);
        Click("Armor/Third");
        Assert.Equal(80, Balance);

        Until(static () => Popup is not null);

        Assert.Equal(("Upgrade Failed", 500), (Popup!.MessageTitle!.Value, Balance));
        Assert.Equal(["0", "0", "0", "0"], ShownRanks);
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void WithoutAMouseAPurchaseNeedsAStepToItsPriceAndPressingOnLeaves(PlayedWith device)
    {
        (Device, Server.Delay) = (device, TimeSpan.FromSeconds(0.2));
        Open(gold: 4000);
        Press("Health/Second");
        Assert.Equal(Screen.ContinueButton.SceneObject, EventSystem.Current!.SelectedObject);
        Press(Screen.UpgradeAllButton);
        Confirm();
        CloseRewards();

        Assert.Equal((5, 1), (Account.Mods.Health, Server.CountRequests("\"Cost\":3600")));
        Assert.True(Windows.IsActive("MainLobby") && Windows.IsActive("Header"));
    }

    [Fact]
    public void AtTheHighestRankNothingIsOffered()
    {
        Server.Content.Start.Data["Mods"] = """{"Speed":50,"Health":49,"Attack":50,"Armor":50}""";
        Open(gold: 9000);
        Click("Health/Fifth");
        Until(static () => Account.Level == 11);
        Until(static () => Shows("Every rank is yours.") && Shows("This is the highest level."));
        Assert.False(Screen.UpgradeAllButton.Interactable);
    }

    private void Open(int gold)
    {
        Server.Content.Start.Currencies["GO"] = gold;
        SignIn();
        Click("Row/Level");
        Seconds(0.5f);
    }
}
