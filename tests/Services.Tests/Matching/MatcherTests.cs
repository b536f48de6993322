using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>How the matcher forms groups and games, seen through the records that clients read.</summary>
public sealed class MatcherTests : IDisposable
{
    private readonly DrivenServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void AloneAGameWaitsOnlyForTheSkinAndTheFirstCounter()
    {
        var player = _server.Join();
        var group = Search(player);
        _server.Pass(3);
        Assert.False(player.Read($"{group}/gameEntryId").Exists);
        player.TryWrite($"{group}/skins/~RoomCreator", "pyro");
        _server.Pass(1);
        var game = GameOf(player, group);
        Assert.False(player.Read($"{game}/readyToBegin").Exists);
        player.TryWrite($"{game}/counter/~GameCreator", 0);
        _server.Pass(0.1);
        Assert.True(player.Read($"{game}/readyToBegin").Exists);
        _server.Step(121);
        _server.Step();
        Assert.False(player.Read(game).Exists);
    }

    [Fact]
    public void FourPlayersMeetInOneGameEvenWhenNobodyCounts()
    {
        var players = Enumerable.Range(0, 4).Select(_ => _server.Join()).ToList();
        var groups = players.ConvertAll(Search);
        Assert.Equal([3, 1], groups.CountBy(group => group).Select(group => group.Value));
        _server.Pass(13);
        var game = GameOf(players[0], groups[0]);
        Assert.Equal((game, false), (GameOf(players[3], groups[3]), players[0].Read($"{game}/readyToBegin").Exists));
        Assert.NotNull(_server.Join().TryWrite($"{game}/counter/~GameCreator", MatchRecords.CloseGameCounter));
        _server.Pass(3);
        Assert.True(players[0].Read($"{game}/readyToBegin").Exists);
    }

    /// <summary>At once with a skin, and in time without one.</summary>
    [Theory]
    [InlineData(true, 0.1)]
    [InlineData(false, 6)]
    public void WhoComesNineSecondsAfterThreeQuickPlayersStillMeetsThem(bool hasSkin, double seconds)
    {
        var quick = Enumerable.Range(0, 3).Select(_ => _server.Join()).ToList();
        var late = _server.Join();
        var group = quick.ConvertAll(Search)[0];
        foreach (var (player, seat) in quick.Zip(MatchRecords.Seats))
            player.TryWrite($"{group}/skins/{seat}", "pyro");
        _server.Pass(9);
        var lateGroup = Search(late);
        if (hasSkin)
            late.TryWrite($"{lateGroup}/skins/~RoomCreator", "tracker");
        _server.Pass(seconds);
        Assert.Equal(GameOf(quick[0], group), GameOf(late, lateGroup));
    }

    [Fact]
    public void WhoStillReadsTheReportOfTheLastMatchIsWaitedFor()
    {
        var (quick, slow) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        Assert.Null(quick.Try(new StartMatch([1, 2], null)));
        _server.Core!.Relay.RoomOf(_server.Core.Visitors.First())!.Match!.IsOver = true;
        quick.Leave();
        var group = Search(quick);
        quick.TryWrite($"{group}/skins/~RoomCreator", "pyro");
        _server.Pass(8);
        slow.Leave();
        Assert.Equal(group, Search(slow));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoLeavesGivesUpTheCreatorsSeat(bool drops)
    {
        var (leaver, stayer, next) = (_server.Join(), _server.Join(), _server.Join());
        Search(leaver);
        var group = Search(stayer);
        leaver.TryWrite($"{group}/skins/~RoomCreator", "pyro");
        stayer.TryWrite($"{group}/skins/~Player1", "tracker");
        Assert.NotNull(stayer.TryWrite($"{group}/skins/~RoomCreator", "tracker"));
        if (drops)
            leaver.Quit();
        else
            leaver.TryWrite($"Matches/group_entries/{leaver.Id}", null);

        Assert.Equal(group, Search(next));
        Assert.Equal($$"""{"~Player1":"{{next.Id}}","~RoomCreator":"{{stayer.Id}}"}""", next.Read($"{group}/backendIds").GetRawJsonValue());
        Assert.Equal("""{"~RoomCreator":"tracker"}""", next.Read($"{group}/skins").GetRawJsonValue());
    }

    private string Search(Player player) => Search(_server, player);

    /// <summary>Returns the path of the player's group.</summary>
    internal static string Search(DrivenServer server, Player player)
    {
        var entry = $"Matches/group_entries/{player.Id}";
        Assert.Null(player.TryWrite(entry, new Dictionary<string, object?> { ["backendId"] = player.Id, ["regionKey"] = "here" }));
        server.Pass(0.1);
        return $"Matches/groups/{player.Read($"{entry}/groupId").Value}";
    }

    /// <summary>The name of the room to which matchmaking sends the players, as one team.</summary>
    internal static string FindRoom(DrivenServer server, params Player[] players)
    {
        var group = players.Select(player => Search(server, player)).Distinct().Single();
        server.Pass(13);
        var game = GameOf(players[0], group);
        server.Until(() => players[0].Read($"{game}/readyToBegin").Exists);
        return Room.NameOfMatch(game.Split('/')[^1]);
    }

    internal static string GameOf(Player player, string group) =>
        $"Matches/games/{Assert.IsType<string>(player.Read($"Matches/game_entries/{player.Read($"{group}/gameEntryId").Value}/gameId").Value)}";
}
