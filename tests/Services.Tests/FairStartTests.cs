using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>Neither a master, a member nor a stranger gains by lying before a match, or keeps the others from playing it.</summary>
public sealed class FairStartTests : IDisposable
{
    private static readonly PropertyTable Ready = new() { ["Skin"] = "pyro", ["Stats"] = new int[4], ["IsReady"] = true };

    private readonly DrivenServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void EverySeatGetsWhatItsPlayerChoseOwnsAndBought()
    {
        var master = _server.Join().Enter("room", new() { ["Skin"] = "pyro-frost", ["killstreak"] = "satellite-cannon" });
        var victim = _server.Join().Enter("room", new() { ["Skin"] = "duskraptor", ["killstreak"] = "care-package" });
        var braggart = _server.Join().Enter("room", new() { ["Skin"] = "tracker-neon", ["killstreak"] = "pyro" });
        victim.Run("PurchaseModUpgrade", new { Keys = new[] { "attackTable" }, Values = new[] { 3 } });
        var config = ShortMatch.Configuration([master, victim, braggart]);
        foreach (var seat in config.aiPlayers![..6])
            seat.ProfileStatBoosts.AttackMod = seat.Team == Team.Blue ? 500 : -90;
        Assert.Null(master.Try(new StartMatch(config.GetActors(), PublishedConfiguration.Write(config))));

        var played = PublishedConfiguration.Read(victim.Relay.Match!.Configuration, new());
        (string?, string?, int)[] humans = [("pyro", null, 0), ("duskraptor", "care-package", 3), ("carnotaurus", null, 0)];
        foreach (var list in (RuntimePlayer[][])[played.Players!, played.aiPlayers!])
            Assert.Equal(humans, list[..3].Select(seat => (seat.CharacterData.Guid, seat.KillstreakData.Guid, seat.ProfileStatBoosts.AttackMod)));
        // Around the humans' average, and ten weaker for a master who is new.
        Assert.All(played.aiPlayers![3..6], bot => Assert.InRange(bot.ProfileStatBoosts.AttackMod, -13, -5));
    }

    [Fact]
    public void AMatchedRoomAdmitsItsPlayersAndWatchingDevelopersOnly()
    {
        var (player, _, room) = Match();
        var stranger = _server.Join();
        foreach (var name in (string[])[room, $"Casual Game PRIVATE_{player.Id}_1"])
        {
            foreach (var isWatcher in (bool[])[false, true])
                Assert.Equal(RelayError.NotAllowed, stranger.Try(new EnterRoom(name, true, "", new(), [], "", new() { ["Spectator"] = isWatcher }))?.Code);
        }
        _server.Developers.Add(_server.Join("the secret of a developer").Id);
        var developer = _server.Join("the secret of a developer").Enter(room, new() { ["Spectator"] = true });
        Assert.NotNull(developer.Try(new ChangeTeam(RelayTeam.Blue)));
        Assert.NotNull(developer.Try(new ChangePlayer(new() { ["Spectator"] = false })));
        _server.Pass(20);
        Assert.True(developer.Relay.InRoom);
    }

    [Fact]
    public void WhoIsReadyStaysFitToPlayAndWhoNeverIsLosesTheSeat()
    {
        var (honest, spoiler, _) = Match();
        Assert.NotNull(spoiler.Try(new ChangeTeam(RelayTeam.Blue)));
        PropertyTable[] unfit = [new() { ["Skin"] = null }, new() { ["Skin"] = "mortar" }, new() { ["Stats"] = new[] { int.MaxValue, 0, 0, 0 } }];
        foreach (var change in unfit)
            Assert.NotNull(spoiler.Try(new ChangePlayer(Ready.With(change))));
        foreach (var change in unfit.Append(new() { ["IsReady"] = null }))
            Assert.NotNull(honest.Try(new ChangePlayer(change)));

        _server.Pass(10);
        Assert.Equal(2, honest.Relay.CurrentRoom!.Players.Count);
        _server.Pass(6);
        Assert.Equal((1, false), (honest.Relay.CurrentRoom.Players.Count, spoiler.Relay.InRoom));
    }

    /// <summary>Two whom the matcher has put into one team, in their room; the first is ready.</summary>
    private (Player First, Player Second, string Room) Match()
    {
        Player[] players = [_server.Join(), _server.Join()];
        var group = players.Select(player => MatcherTests.Search(_server, player)).Distinct().Single();
        _server.Pass(16);
        var room = Room.NameOfMatch(MatcherTests.GameOf(players[0], group).Split('/')[^1]);
        foreach (var player in players)
            Assert.Null(player.Enter(room).Try(new ChangeTeam(RelayTeam.Red)));
        Assert.Null(players[0].Try(new ChangePlayer(Ready)));
        return (players[0], players[1], room);
    }
}
