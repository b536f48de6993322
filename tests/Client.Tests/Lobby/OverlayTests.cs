using System.Numerics;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class OverlayTests : OnlineGame
{
    private static TutorialOverlay? Shown => Objects.FindAll<TutorialOverlay>().SingleOrDefault(static overlay => overlay.shown.ActiveSelf);

    [Theory]
    [InlineData("Escape")]
    [InlineData("B")]
    [InlineData("Skip")]
    public void TheIntroductionPointsAtHowToPlayAndStaysAwayOnceItWasSkippedBy(string way)
    {
        OpenAfter(games: 0);
        PointsAt("HowToPlay");
        if (way == "Escape")
            Tap(Key.Escape);
        else if (way == "B")
            Tap(GamepadButton.East);
        else
            Click("Card/Skip");
        Seconds(1);
        Assert.Null(Shown);
        Assert.False(Get<SettingsScreenController>().IsOpen);

        Restart();
        Seconds(2);
        Assert.Null(Shown);
    }

    [Fact]
    public void APressBesideItPutsTheIntroductionOffUntilTheNextVisitHome()
    {
        OpenAfter(games: 0);
        PointsAt("HowToPlay");
        Click(Devices.ScreenSize / 2 + new Vector2(0, 200));
        Seconds(1);
        Assert.Null(Shown);

        Click("Navigation/Loadout");
        Click("Navigation/Home");
        PointsAt("HowToPlay");
        Click("Navigation/Loadout");
        Seconds(1);
        Assert.True(Shown == null && Windows.IsActive(MenuWindows.Loadout));

        Restart();
        PointsAt("HowToPlay");
    }

    [Fact]
    public void OnePressFollowsTheIntroductionAndAFailureBringsItBack()
    {
        OpenAfter(games: 0);
        PointsAt("HowToPlay");
        Server.Refused.Add("GetTitleData");
        Tap(GamepadButton.South);
        Until(static () => Popup != null);
        Assert.Null(Shown);
        Tap(GamepadButton.East);
        PointsAt("HowToPlay");
    }

    [Theory]
    [InlineData(3, "Friends")]
    [InlineData(4, "Loadout")]
    [InlineData(6, null)]
    public void EachOfTheFirstBattlesIsFollowedByOnePointer(int games, string? control)
    {
        OpenAfter(games);
        Seconds(2);
        Assert.Equal(control, Shown?.Target!.Name);

        // A player who dismisses the overlay doesn't see it again at the next start.
        Tap(Key.Escape);
        Restart();
        Seconds(2);
        Assert.Null(Shown);
    }

    [Fact]
    public void ThePointerLetsTheBattlesRewardsBeSeenFirst()
    {
        Server.Content.Start.Data["MatchHistory"] = """{"History": [{}, {}, {}]}""";
        OpenAfter(games: 3);
        Get<AfterSituationReport>().SetNewData(new([new() { rewardID = "GO", amount = 60 }]));
        Await(LobbyScene.Return());
        Until(static () => Shows("Battle rewards"));
        Until(static () => Shown != null);
        Assert.Equal(("Friends", false), (Shown!.Target!.Name, Shows("Battle rewards")));
    }

    [Theory]
    [InlineData(1, 1799, null)]
    [InlineData(2, 1800, "Store")]
    public void OnlyGoldForANewHeroLeadsToTheStoreAndOnlyAHeroToTheUpgrades(int games, int gold, string? control)
    {
        Server.Content.Start.Currencies["GO"] = gold;
        OpenAfter(games);
        Seconds(3);
        Assert.Equal(control, Shown?.Target!.Name);
        if (control == null)
            return;

        Get<ShopService>().MakePurchase("skins", "tracker");
        Until(static () => Account.Inventory.Has("tracker"));
        Restart();
        PointsAt("Upgrades");
    }

    [Fact]
    public void AfterTheFirstBattleTheWayLeadsFromTheStoreToTheNewHero()
    {
        Server.Content.Start.Currencies["GO"] = 5000;
        OpenAfter(games: 1);
        Follow("Store");
        Follow("Heroes");
        var card = Follow<StoreHeroCardView>();
        Assert.Equal(("tracker", "Items"), (card.m_skinAsset!.Guid, card.Transform.Parent!.Name));
        MissionsMediator.onCompleteTier.Invoke("rank-hatchling");
        Seconds(2);
        Assert.True(Shown == null, "A new killstreak leads away from the purchase.");

        foreach (var button in new[] { "Preview/Buy", "Buttons/Buy", "Success/Close" })
        {
            Seconds(0.5f);
            Click(button);
        }
        Follow("Loadout");
        Assert.Equal("tracker", Follow<LoadoutInventoryItem>().ItemId);
        Follow("Home");
        Assert.Equal("tracker", Account.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId);
    }

    [Fact]
    public void EscapePutsALiftedTileBackWhereItWas()
    {
        Server.Content.Start.Items.Add("small-spy-drone");
        OpenAfter(games: 7);
        MissionsMediator.onCompleteTier.Invoke("rank-hatchling");
        Follow("Loadout");
        Follow("KillstreakTab");
        var tiles = Find("KillstreakPage/Items")!;
        var order = tiles.Children.ToList();
        Seconds(0.2f);
        var places = order.ConvertAll(static tile => tile.Position);
        Until(static () => Shown?.Target!.GetComponent<LoadoutInventoryItem>()?.ItemId == "small-spy-drone", 3);
        Assert.DoesNotContain(Shown!.Target!.Transform, tiles.Children);
        Assert.Equal(places, order.ConvertAll(static tile => tile.Position));

        Frames(2);
        Tap(Key.Escape);
        Assert.Equal(order, tiles.Children);
        Assert.True(Shown == null && Windows.IsActive(MenuWindows.Loadout));
    }

    [Fact]
    public void AfterFiveBattlesTiersAndSeasonAreShownInTurn()
    {
        OpenAfter(games: 5);
        Account.SetMaxTier(2);
        Follow("Tier");
        Assert.Equal(2, Follow<MissionScreenListElement>().data.id);
        if (Windows.IsActive("MissionsScreen"))
            Tap(Key.Escape);
        PointsAt("Season");
    }

    [Fact]
    public void TheUpgradesExplainThemselvesUntilARankIsBought()
    {
        Server.Content.Start.Currencies["GO"] = 2300;
        OpenAfter(games: 0);
        PointsAt("HowToPlay");
        Click("Left/Upgrades");
        Follow("First");
        Tap(Key.Escape);
        Click("Left/Upgrades");
        Seconds(1);
        Assert.Null(Shown);
    }

    [Theory]
    [InlineData("Navigation/Loadout")]
    [InlineData("Row/Hero")]
    public void TheChestOfATierMarksTheLoadoutUntilItIsOpened(string way)
    {
        SignIn();
        Click("Next/Tier");
        MissionsMediator.onCompleteTier.Invoke("rank-stalker");
        Tap(Key.Escape);
        Seconds(0.5f);
        Assert.NotNull(Find("Loadout/New"));

        Click(way);

        Assert.True(Windows.IsActive(MenuWindows.Loadout));
        Assert.Null(Find("Loadout/New"));
    }

    private static void PointsAt(string control)
    {
        Until(() => Shown?.Target!.Name == control, 4, $"an overlay points at {control}");
        Frames(2);
    }

    /// <summary>The overlay has selected its control, so one key follows it.</summary>
    private static void Follow(string control)
    {
        PointsAt(control);
        Tap(Key.Return);
    }

    private static T Follow<T>() where T : Component
    {
        Until(static () => Shown?.Target!.SceneObject.GetComponentInParent<T>() != null, 4);
        var entry = Shown!.Target!.SceneObject.GetComponentInParent<T>()!;
        Click(Shown.Target);
        return entry;
    }

    private void OpenAfter(int games)
    {
        IsGuided = true;
        Server.Content.Start.Data["Stats"] = $$$"""{"carnotaurus":{"Played":{{{games}}} }}""";
        SignIn();
        // Players who have played a little are greeted by a promotion, and overlays wait below it.
        if (Popup == null)
            return;
        Assert.Null(Shown);
        Tap(Key.Escape);
    }
}
