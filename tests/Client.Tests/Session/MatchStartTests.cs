using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed class MatchStartTests : RoomGame
{
    public MatchStartTests() => GoOnline();

    [Fact]
    public void HumansTakeTheFirstSeatsAndTheMatchWaitsForASlowLoaderButNotForAWatcher()
    {
        Enter(Relay, "Ann", RelayTeam.Red);
        AddMember("Eve", RelayTeam.None, skin: null);
        var ben = AddMember("Ben", RelayTeam.Blue, upgrades: 40);
        // The game's own cards don't show the boosts; this one gets a place for them.
        Cover.RedTeamCards[0].attackValueText = new SceneObject("Attack").AddComponent<Text>();
        var config = Starter.StartGame("7", true, false);

        Assert.Equal(["Ann", "Ben", "Bot0", "Bot1", "Bot2", "Bot3", "Bot4"], config.aiPlayers!.Select(seat => seat.Username));
        Assert.Equal([1, 3, 0, 0, 0, 0, 0], config.GetActors());
        Assert.Equal((7, "broken-canopy-layout", 3), (config.Seed, config.MapObjectivePointsData.Guid, config.Players![1].ProfileStatBoosts.AttackMod));
        Assert.Equal(RoomName, StoredRoom.Name);
        // The player's own team is the blue one.
        Assert.Equal(["Ann", "Bot1", "Bot3", "Ben", "Bot0", "Bot2"], Cover.BlueTeamCards.Concat(Cover.RedTeamCards).Select(card => card.HeroName!.Value));
        Assert.Equal(HeroLayoutCard.ColorStats(3, 40), Cover.RedTeamCards[0].attackValueText!.Color);

        // Ben begins late, and takes longer than anybody may be silent.
        Seconds(3);
        for (var i = 0; i < 8; i++)
        {
            ben.RaiseEvent(1, 0.5f, toAll: true, cached: true);
            Seconds(0.5f);
        }
        Assert.False(LockstepGame.Running);
        Assert.Equal((true, true, false), (Cover.BlueTeamCards[0].IsReady, Cover.BlueTeamCards[1].IsReady, Cover.RedTeamCards[0].IsReady));
        Assert.Equal(0.6f, Cover.RedTeamCards[0].ProgressBar!.Value, 0.001f);
        ReportLoaded(ben);
        Until(() => LockstepGame.Running, 0.5f);
        Until(() => IsInMatch);
        Assert.Equal((GameState.Intro, Team.Red), (State, ViewHelper.localTeam));
        Assert.Null(Scenes.Find("Menu"));
    }

    [Theory]
    [InlineData("is silent", 4.5f, 6)]
    [InlineData("leaves while loading", 0, 1)]
    [InlineData("leaves when loaded", 0, 1)]
    public void TheMatchStartsWhateverBecomesOfTheMaster(string fate, float soonest, float latest)
    {
        var master = AddMember("Ben", RelayTeam.Blue, upgrades: 5);
        Enter(Relay, "Ann", RelayTeam.Red);
        Starter.StartGame("7", true, false);
        if (fate == "leaves when loaded")
            ReportLoaded(master);
        Seconds(0.5f);
        if (fate != "is silent")
            master.LeaveRoom();
        var began = Clock.Now - 0.5;
        Until(() => LockstepRunner.Current != null);
        Assert.InRange(Clock.Now - began, soonest, latest);

        // The server would replace a silent master after a while; here it leaves by itself.
        master.LeaveRoom();
        Until(() => IsInMatch);
        Assert.True(LockstepGame.IsLocalPlayer(1));
    }

    [Fact]
    public void APlayerWhoseLoadingNeverEndsCostsTheOthersAMinuteAndNotTheMatch()
    {
        Enter(Relay, "Ann", RelayTeam.Red);
        var ben = AddMember("Ben", RelayTeam.Blue);
        Starter.StartGame("7", true, false);
        var began = Clock.Now;
        while (!LockstepGame.Running && Clock.Now - began < 70)
        {
            ben.RaiseEvent(1, 0.5f, toAll: true, cached: true);
            Hurry(0.4f);
        }
        Until(() => IsInMatch);
        Assert.InRange(Clock.Now - began, 60, 70);
    }

    [Fact]
    public void ACutWhileTheMatchLoadsLeadsToTheOfferToComeBack()
    {
        Enter(Relay, "Ann", RelayTeam.Red);
        var ben = AddMember("Ben", RelayTeam.Blue);
        Starter.StartGame("7", true, false);
        Seconds(0.5f);
        ServerConnection.Require().Client.CutLine();
        Until(() => Shows("Problem loading level") && Find("Rejoin screen/Prompt") is not null);
        Errors.Clear();
        Seconds(0.5f);
        Tap(Key.Escape);
        // Ben leaves, so that only the game itself can start the match.
        ben.LeaveRoom();
        Click("Rejoin screen/Rejoin");
        Until(() => IsInMatch);
        Assert.True(LockstepGame.IsLocalPlayer(0));
    }

    [Fact]
    public void WhoWaitsAMinuteForTheMasterIsBroughtBackToTheMenuAndCanPlayAgain()
    {
        var ben = AddMember("Ben", RelayTeam.Blue);
        Enter(Relay, "Ann", RelayTeam.Red);
        ReportLoaded(ben);
        Exception? told = null;
        Starter.StartGame("7", true, false, onError: error => told = error);
        WaitFor(() => told is not null, 70);
        Assert.IsType<TimeoutException>(told);
        Seconds(1);
        Assert.True(Shows("Problem loading level") && !Cover.Content!.ActiveSelf && !Relay.InRoom && StoredRoom.Name == "");
        Assert.Equal(["Menu"], Scenes.All.Select(scene => scene.Name));

        ben.LeaveRoom();
        Connect();
        Enter(Relay, "Ann", RelayTeam.Red);
        Starter.StartGame("7", true, false);
        Until(() => IsInMatch, 3);
    }

    [Theory]
    [InlineData(null, "This client does not have Player [Ben]'s [Skin] property!")]
    [InlineData("mortar", "Skin mortar could not be found! unable to Load character for player 2")]
    public void ARoomThatLacksSomethingStartsNothing(string? skin, string message)
    {
        Enter(Relay, "Ann", RelayTeam.Red);
        AddMember("Ben", RelayTeam.Blue, skin);
        Assert.StartsWith(message, Assert.Throws<InvalidOperationException>(() => Starter.StartGame("7", true, false)).Message);
        Assert.Equal((false, ""), (Cover.Content!.ActiveSelf, StoredRoom.Name));
    }

    [Fact]
    public void AMissionIsPlayedAloneWithItsOwnRoster()
    {
        var mission = Get<GameDataManager>().Missions.First(mission => !mission.IsSlideshowMission);
        Get<GamePlayConfig>().LoadsLand = true;
        Get<RelayUtils>().CreateTutorialRoom();
        Until(() => Relay.InRoom);
        Starter.StartGame("Tutorial Game", true, false, mission);
        Assert.True(Cover.Content!.ActiveSelf && !Cover.LeftBarContainer!.ActiveSelf);
        Until(() => IsInMatch, 3);
        Assert.Equal((GameMode.Local, mission.Players[0].Team), (LockstepGame.RuntimeConfig!.GameMode, ViewHelper.localTeam));
        Assert.Equal([LockstepGame.RuntimeConfig.Map.Guid, "GameplayScene"], Scenes.All.Select(scene => scene.Name));
    }
}
