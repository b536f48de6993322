using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

public sealed class MatchmakingTests : MatchmakingGame
{
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    [InlineData(6)]
    public void ThoseWhoSearchTogetherMeetInOneRoomAndBotsTakeTheOtherSeats(int humans)
    {
        Open();
        var players = Players(humans);

        players.ForEach(static player => player.PressBattle(choosesAtOnce: false));

        AssertAllPlay(players);
        var bots = players[0].Roster!.FindAll(static seat => seat.IsBot);
        Assert.Equal(6 - humans, bots.DistinctBy(static bot => bot.Name).Count());
        Assert.Equal(6 - humans, bots.DistinctBy(static bot => bot.Skin).Count());
    }

    [Theory]
    [InlineData(RozarozirState.HaveGroup, 0)]
    [InlineData(RozarozirState.HaveGame, 0)]
    [InlineData(RozarozirState.HaveGame, 1)]
    [InlineData(RozarozirState.ConnectToRelay, 0)]
    [InlineData(RozarozirState.ConnectToRelay, 2)]
    public void WhoeverCrashesOnTheWayToTheRoomIsReplacedByABot(RozarozirState step, int leaver)
    {
        Open();
        var players = Players(3);
        players.ForEach(static player => player.PressBattle(choosesAtOnce: false));
        WaitFor(() => players[leaver].Service.State == step);
        Frames(step == RozarozirState.ConnectToRelay ? 0 : 30);

        players[leaver].Crash();
        players.RemoveAt(leaver);

        AssertAllPlay(players);
    }

    [Theory]
    [InlineData(true, 0.5f)]
    [InlineData(false, 0.5f)]
    [InlineData(true, 3)]
    [InlineData(false, 3)]
    public void WhoeverCrashesInTheRoomIsReplacedWithoutAWait(bool isMaster, float secondsInRoom)
    {
        Open();
        var players = Players(4);
        players.ForEach(static player => player.PressBattle());
        WaitFor(() => players.TrueForAll(static player => player.Relay.InRoom));
        var leaver = players.FindLast(player => player.Relay.IsMasterClient == isMaster)!;
        leaver.IsFrozen = true;
        Seconds(secondsInRoom);
        Assert.All(players, static player => Assert.Null(player.Roster));

        leaver.Crash();
        players.Remove(leaver);

        AssertAllPlay(players, seconds: 3);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverHangsInTheRoomGivesWayToABot(bool isMaster)
    {
        Open();
        var players = Players(4);
        players.ForEach(static player => player.PressBattle());
        WaitFor(() => players.TrueForAll(static player => player.Relay.InRoom));
        var spoiler = players.FindLast(player => player.Relay.IsMasterClient == isMaster)!;
        spoiler.IsFrozen = true;
        players.Remove(spoiler);

        AssertAllPlay(players, seconds: 20);
        Errors.RemoveAll(static error => error.Contains("Relay", StringComparison.Ordinal));
    }

    [Fact]
    public void APlayerWhoLeavesAndSearchesAgainAtOnceGetsANewSeat()
    {
        Open();
        var players = Players(2);
        players.ForEach(static player => player.PressBattle(choosesAtOnce: false));
        Seconds(1);
        var canceled = 0;
        players[0].Service.OnMatckmakingCanceled.AddListener(() => canceled++);

        players[0].Service.LeaveMatchmaking();
        players[0].PressBattle();

        Assert.Equal(1, canceled);
        AssertAllPlay(players);
    }

    [Theory]
    [InlineData(2, true, 1)]
    [InlineData(3, false, 13)]
    [InlineData(5, false, 28)]
    public void NewcomersPlayAloneAndThenWaitForNoOpponents(int gamesPlayed, bool isPrivate, int seconds)
    {
        Open(groupThreshold: -1, gameThreshold: -1);
        var player = Players(1)[0];
        var began = Clock.Now;

        player.PressBattle(gamesPlayed);
        WaitFor(() => player.Roster is not null);

        Assert.InRange(Clock.Now - began, seconds - 2, seconds + 2);
        Assert.Equal(isPrivate, player.Service.GameId!.StartsWith($"PRIVATE_{player.Id}", StringComparison.Ordinal));
    }

    [Fact]
    public void EveryPrivateMatchHasItsOwnRoomAndItsBotsNeedNoFreeName()
    {
        Server.Content.TitleData["BotNames"] = """["Only"]""";
        Open();
        var player = Players(1)[0];
        var rooms = new HashSet<string>();

        for (var match = 0; match < 2; match++)
        {
            player.PressBattle(gamesPlayed: 0);
            WaitFor(() => player.Roster is not null);
            rooms.Add(player.Relay.CurrentRoom!.Name);
        }

        Assert.Equal(2, rooms.Count);
        // A third team mate would be shown, and dropped when the match begins.
        var bots = player.Roster!.Where(static seat => seat is { IsBot: true, Name: "Only" }).Select(static seat => seat.Team);
        Assert.Equal((2, 3), (bots.Count(static team => team == RelayTeam.Red), bots.Count(static team => team == RelayTeam.Blue)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1.9f)]
    [InlineData(5)]
    public void AWatcherTakesNoSeatAndHoldsNobodyUp(float secondsInRoom)
    {
        MakeNewAccountsDevelopers();
        Open();
        var (players, watcher) = (Players(6), Players(1)[0]);
        players.ForEach(static player => player.PressBattle());
        WaitFor(() => players[0].Relay.InRoom);
        Seconds(secondsInRoom);

        watcher.Watch(players[0].Service.GameId!);

        AssertAllPlay(players, seconds: 2.5f);
        WaitFor(() => watcher.Roster is not null, seconds: 1);
        Assert.Equal(players[0].Roster, watcher.Roster);
    }

    [Fact]
    public void OnASlowServerTheOthersPlayWheneverTwoOfFiveCrash()
    {
        Open();
        Server.Delay = TimeSpan.FromMilliseconds(150);
        for (var seed = 0; seed < 12; seed++)
        {
            var random = new Random(seed);
            var players = Players(5);
            Seconds(0.5f);
            players.ForEach(static player => player.PressBattle());
            WaitFor(() => players[0].Service.State == RozarozirState.HaveGroup);
            WaitFor(() => players[4].Service.State >= RozarozirState.HaveGame);
            for (var crashes = 0; crashes < 2; crashes++)
            {
                Frames(random.Next(crashes == 0 ? 170 : 30));
                if (players.Exists(static player => player.Roster is not null))
                    break;
                var leaver = players[random.Next(players.Count)];
                leaver.Crash();
                players.Remove(leaver);
            }
            WaitFor(() => players.TrueForAll(static player => player.Roster is not null), text: $"seed {seed}");
            Assert.All(players, static player => Assert.Equal((3, 6), (player.Roster!.Count(static seat => seat.Team == RelayTeam.Red), player.Roster!.Count)));
            players.ForEach(static player => player.Crash());
            Seconds(0.5f);
        }
    }

    private static void AssertAllPlay(List<ScriptedPlayer> players, float seconds = 45)
    {
        WaitFor(() => players.TrueForAll(static player => player.Roster is not null), seconds);
        var roster = players[0].Roster!;
        Assert.All(players, player => Assert.Equal(roster, player.Roster));
        Assert.DoesNotContain(players, static player => player.HasTimedOut);
        Assert.Equal(players.Select(static player => player.Name).Order(), roster.Where(static seat => !seat.IsBot).Select(static seat => seat.Name).Order());
        Assert.Equal((3, 3), (roster.Count(static seat => seat.Team == RelayTeam.Red), roster.Count(static seat => seat.Team == RelayTeam.Blue)));
    }
}
