using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;
using ZindleTools.UI;

namespace Thornmaw.Client.Tests;

public sealed class LateComerTests : RoomGame
{
    private readonly RelayClient _ben;
    private readonly int _configuration;

    public LateComerTests()
    {
        GoOnline();
        BuyRanks(ServerConnection.Require().Client, 30);
        Enter(Relay, "Ann", RelayTeam.Red, upgrades: 30);
        _ben = AddMember("Ben", RelayTeam.Blue);
        var cid = AddMember("Cid", RelayTeam.Blue, "tracker-neon");
        ReportLoaded(_ben);
        ReportLoaded(cid);
        Starter.StartGame("7", true, false);
        Until(() => State == GameState.Running);
        _configuration = LockstepGame.RuntimeConfig!.GetHashCode();
        Walk(Key.W);
        // A member leaves, so that the room is no longer the one in which the match began.
        cid.LeaveRoom();
    }

    [Fact]
    public void AMasterWhoseGameWasKilledComesBackIntoTheSameMatch()
    {
        Seconds(0.5f);
        var left = PlaceOfSeat(0);
        // Somebody who has come too late for the match, and has no skin, is in nobody's way.
        AddMember("Dan", RelayTeam.Blue, skin: null);
        Quit();
        GoOnline();
        Hurry(10);
        Assert.True(StoredRoom.CanRejoin(Account.BackendId));
        Relay.RejoinRoom(StoredRoom.Name);
        Until(() => Relay.InRoom);
        Starter.ReJoinGame(RoomName, true);
        Until(() => IsInMatch, 2);

        Assert.Equal((_configuration, left, Team.Red), (LockstepGame.RuntimeConfig!.GetHashCode(), PlaceOfSeat(0), ViewHelper.localTeam));
        Assert.True(LockstepGame.IsLocalPlayer(0) && LockstepGame.FrameVerified!.Number > 15 * 60);
        Assert.True(Objects.Find<MobaAbilityButtonsManager>()!.canUpgrade, "The first point still waits to be spent.");
        Assert.False(ViewHelper.localPlayerView!.GetComponent<VoiceOverController>()!.musicSource!.IsPlaying, "The intro is long over.");
        Walk(Key.S);
        Assert.NotEqual(left, PlaceOfSeat(0));
    }

    [Fact]
    public void WhoComesBackSeesTheScoreThatWasThere()
    {
        Devices.PressKey(Key.Space);
        WaitFor(static () => Objects.Find<ScoreboardManager>() is { } board && RowsOf(board).Any(HasKilled), 600);
        Devices.ReleaseKey(Key.Space);

        Quit();
        GoOnline();
        // So long that a bot plays the hero meanwhile.
        Hurry(40);
        Relay.RejoinRoom(StoredRoom.Name);
        Until(() => Relay.InRoom);
        Starter.ReJoinGame(RoomName, true);
        Until(() => IsInMatch);

        var board = Objects.Find<ScoreboardManager>()!;
        board.SetOn(true);
        Seconds(1.5f);
        Assert.Contains(RowsOf(board), HasKilled);
        Assert.All(RowsOf(board), static row => Assert.Equal(ScoreOf(row), $"{Shown(row.Kills)}/{Shown(row.Deaths)}"));

        var banner = Objects.Find<KillNotificationManager>()!;
        KillNotificationManager.QueueKillMessage.Invoke(ViewHelper.localPlayerView!.uiBar!.HeroNamePlate!.Value, "Moss", Team.Red);
        Until(() => banner.killedText.Value == "Moss");
        Assert.Equal(banner.LocalPlayerKillColor, banner.killerText.Color);

        static IEnumerable<ScoreboardPlayer> RowsOf(ScoreboardManager board) => board.RedTeamPlayers.Concat(board.BlueTeamPlayers);
        static unsafe bool HasKilled(ScoreboardPlayer row) => row.Hero != null && row.Hero->CharacterStatus.Stats.Kills > 0;
        static unsafe string ScoreOf(ScoreboardPlayer row) => $"{row.Hero->CharacterStatus.Stats.Kills}/{row.Hero->CharacterStatus.Stats.Deaths}";
        static string Shown(InterpelatedTextCounter number) => number.GetComponent<Text>()!.Value;
    }

    [Fact]
    public void ALateWatcherSeesTheMatchAndHasNoSeatInIt()
    {
        Quit("watcher");
        GoOnline();
        LockstepGame.IsSpectator = true;
        Enter(Relay, "Eve", RelayTeam.None, skin: null);
        Starter.StartGame("7", true, false);
        Until(() => IsInMatch, 2);

        Assert.Equal((_configuration, GameState.Running, ""), (LockstepGame.RuntimeConfig!.GetHashCode(), State, StoredRoom.Name));
        Assert.True(_ben.IsMasterClient && ViewHelper.localPlayerView == null && ViewHelper.blueHeroViews.Count == 3);
        var tick = LockstepGame.Frame!.Number;
        Seconds(1);
        Assert.InRange(LockstepGame.Frame.Number - tick, 50, 70);
        Leave();
        Assert.False(LockstepGame.IsSpectator);
    }
}
