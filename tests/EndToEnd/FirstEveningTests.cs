using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>All that a new player does on the first evening: goes where the guide points, with only the gold that the evening brings.</summary>
public sealed class FirstEveningTests : OnlineGame
{
    private const string NewSkin = "tracker";

    private static string? SkinInTheMatch => LockstepGame.RuntimeConfig!.aiPlayers!.Single(static seat => seat is { actorID: > 0 }).CharacterData.Guid;

    private static string Possessions => Json.Write(new
    {
        Balances = new[] { "GO", "GE", "BT" }.Select(Account.BalanceOf),
        Owns = Account.Inventory.Has(NewSkin),
        Wears = Account.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId,
        Lessons = Account.GetMissionProgress("first-steps").EpisodesCompleted,
        Replays = Account.MatchHistory!.Select(static match => LockstepGame.ReplayValid(match.matchID)),
        Account.Mods,
        Account.Nickname,
        Account.GamesPlayed,
        Account.ELO,
    });

    [Fact]
    public void FromTheFirstStartToAReplayAndAllIsStillThereAfterARestart()
    {
        TestServer.WeakenTheBases(Server.Content);
        IsGuided = true;
        SignIn();

        PointedAt("HowToPlay");
        var newcomer = new Newcomer("keys");
        FirstLessonTests.Begin(newcomer);
        FirstLessonTests.Finish(newcomer);

        Click(PointedAt("Battle"));
        WaitUntilPlayBegins();
        FinishTheMatch();
        PointedAt("Store");
        OpenTheDailyChest();
        BuyTheNewSkin();
        WearIt();
        BuyAnUpgrade();

        Click("Next/Battle");
        Click("Choice/Ready");
        WaitUntilPlayBegins();
        Assert.Equal(NewSkin, SkinInTheMatch);
        var end = FinishTheMatch();
        Assert.Equal(end, WatchTheReplay());

        var possessions = Possessions;
        Restart();
        Assert.Equal(possessions, Possessions);
        Assert.Equal((2, NewSkin), (Account.GamesPlayed, Account.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId));
        GoHome();
        Assert.False(Shows("Collect"), "The daily chest is offered again.");
        Assert.Equal(end, WatchTheReplay());
    }

    /// <returns>The length of the match and the figures of the player's hero.</returns>
    private static string FinishTheMatch()
    {
        var gold = Account.BalanceOf("GO");
        WaitForTheEnd();
        var end = FiguresOfThePlayer();
        WaitForTheReport();
        var paid = Objects.Find<SituationReportView>()!.RewardHistoryElements.Single(static slot => slot.RewardData.rewardID == "GO").RewardData.amount;
        Assert.Equal(gold + paid, Account.BalanceOf("GO"));
        Click("Page/Save");
        Click("Page/Continue");
        GoHome();
        return end;
    }

    private static void OpenTheDailyChest()
    {
        var gold = Account.BalanceOf("GO");
        Click("DailyChest");
        Click(WaitForRewards());
        Assert.True(Account.BalanceOf("GO") > gold);
        GoHome();
    }

    private static void BuyTheNewSkin()
    {
        var gold = Account.BalanceOf("GO");
        Click(PointedAt("Store"));
        Click(PointedAt("Heroes"));
        Click(PointedAt<StoreHeroCardView>(static card => card.m_skinAsset?.Guid == NewSkin));
        Click("Preview/Buy");
        Click("Buttons/Buy");
        Until(static () => Account.Inventory.Has(NewSkin), text: $"the evening's {gold} gold buy the first new hero");
        Click("Success/Close");
        Assert.True(Account.BalanceOf("GO") < gold);
    }

    private static void WearIt()
    {
        Click(PointedAt("Loadout"));
        Click(PointedAt<LoadoutInventoryItem>(static tile => tile.ItemId == NewSkin));
        Click(PointedAt("Home"));
    }

    private static void BuyAnUpgrade()
    {
        var gold = Account.BalanceOf("GO");
        Click("Left/Upgrades");
        Click("Health/First");
        GoHome();
        Assert.True(Account.Mods.Health == 1, $"The {gold} gold that are left buy no upgrade.");
    }

    /// <summary>Waits for the guide to point at something, which must be one thing, and this one.</summary>
    private static Selectable PointedAt(string control)
    {
        var target = Pointed(control);
        Assert.Equal(control, target.Name);
        return target;
    }

    private static Selectable PointedAt<T>(Predicate<T> isRight) where T : Component
    {
        var target = Pointed(typeof(T).Name);
        Assert.True(target.SceneObject.GetComponentInParent<T>() is { } entry && isRight(entry), $"The guide points at {PathOf(target.Transform)}.");
        return target;
    }

    private static Selectable Pointed(string expected)
    {
        TutorialOverlay? shown = null;
        Until(() => (shown = Objects.FindAll<TutorialOverlay>().SingleOrDefault(static overlay => overlay.shown.ActiveSelf)) != null, 10,
            $"the guide points at {expected}");
        return shown!.Target!;
    }

    private static string WatchTheReplay()
    {
        Get<GamePlayConfig>().LoadsLand = false;
        Click("Row/Profile");
        Seconds(1);
        Click(Objects.FindAll<RectTransform>().Where(static place => place.Name == "Replay").MaxBy(static place => place.ScreenRect.Y)!);
        WaitUntilPlayBegins();
        Assert.Equal((true, NewSkin), (LockstepGame.IsReplay, SkinInTheMatch));
        WaitFor(static () => CharacterView.GetLockstepGameState() == GameState.Ended, 40 * 60);
        var end = FiguresOfThePlayer();
        GoHome();
        return end;
    }

    private static unsafe string FiguresOfThePlayer()
    {
        var seat = Array.FindIndex(LockstepGame.RuntimeConfig!.aiPlayers!, static seat => seat is { actorID: > 0 });
        var stats = LockstepGame.Frame!.GetCharacter(LockstepGame.Frame.Global->GameController.AllPlayers[seat])->CharacterStatus.Stats;
        return $"{LockstepGame.Frame.Global->GameController.GameTimer} s, level {stats.Level}, {stats.Deaths} deaths, {stats.DamageTaken} damage taken";
    }
}
