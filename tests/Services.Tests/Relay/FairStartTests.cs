using System.Text.Json;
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
        // Around the humans' average, and far weaker for a master who is new.
        Assert.All(played.aiPlayers![3..6], bot => Assert.InRange(bot.ProfileStatBoosts.AttackMod, -45, -35));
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

    /// <summary>A room that is opened before its match is known belongs to nobody's match, and would pay nobody.</summary>
    [Fact]
    public void NobodyOpensTheRoomOfAMatchThatStillForms()
    {
        var player = _server.Join();
        var group = MatcherTests.Search(_server, player);
        _server.Join();
        _server.Pass(13);
        var room = Room.NameOfMatch(MatcherTests.GameOf(player, group).Split('/')[^1]);
        Assert.Equal(RelayError.NotAllowed, player.Try(new EnterRoom(room, true, "", new(), [], "", []))?.Code);
        _server.Pass(18);
        Assert.Null(player.Try(new EnterRoom(room, true, "", new(), [], "", [])));
    }

    [Fact]
    public void WhoIsReadyStaysFitToPlayAndWhoNeverIsLosesTheSeat()
    {
        var (honest, spoiler, room) = Match();
        Assert.NotNull(spoiler.Try(new ChangeTeam(RelayTeam.Blue)));
        PropertyTable[] unfit = [new() { ["Skin"] = null }, new() { ["Skin"] = "mortar" }, new() { ["Stats"] = new[] { int.MaxValue, 0, 0, 0 } }];
        foreach (var change in unfit)
            Assert.NotNull(spoiler.Try(new ChangePlayer(Ready.With(change))));
        foreach (var change in unfit.Append(new() { ["IsReady"] = null }))
            Assert.NotNull(honest.Try(new ChangePlayer(change)));

        _server.Pass(10);
        Assert.Equal(2, honest.Relay.CurrentRoom!.Players.Count);
        // Coming back gives no more time, or the others would wait for ever.
        Assert.Null(spoiler.Try(new LeaveRoom(MayComeBack: true)));
        Assert.Null(spoiler.Try(new RejoinRoom(room)));
        _server.Pass(6);
        Assert.Equal((1, false), (honest.Relay.CurrentRoom.Players.Count, spoiler.Relay.InRoom));
    }

    /// <summary>The first player opens the room for all, but decides no more about the others than anybody else.</summary>
    [Fact]
    public void TheFirstInTheRoomKeepsNobodyOutAndNobodyWaiting()
    {
        var (spoiler, honest, room) = FindMatch();
        string[] invented = [.. Enumerable.Range(0, 16).Select(index => $"invented {index}")];
        var unfit = new RoomOptions { CustomRoomProperties = new() { ["BotPlayers"] = """[{"Skin":"mortar"}]""" } };
        Assert.NotNull(spoiler.Try(new EnterRoom(room, true, "", unfit, invented, "", [])));
        var hostile = new RoomOptions { MaxPlayers = 1, IsOpen = false, CustomRoomProperties = new() { ["Tutorial"] = true } };
        Assert.Null(spoiler.Try(new EnterRoom(room, true, "", hostile, invented, "", [])));
        Assert.Null(spoiler.Try(new ChangeRoom([], IsOpen: false)));
        honest.Enter(room);
        // Clients would take the room for the tutorial's, and leave.
        Assert.Equal(false, honest.Relay.CurrentRoom!.CustomProperties["Tutorial"]);
        (string Key, object Value)[] unreadable =
            [("ExpectedUserCount", "two"), ("Seed", 1f), ("C1", true), ("BotPlayers", 1), ("BotPlayers", """[{"Skin":"mortar"}]""")];
        foreach (var (key, value) in unreadable)
            Assert.True(spoiler.Try(new ChangeRoom(new() { [key] = value })) is not null, $"{key} may be {value}.");
        Assert.Null(spoiler.Try(new ChangeRoom(new() { ["BotPlayers"] = """[{"Skin":"pyro"}]""", ["Seed"] = 99, ["C1"] = 8, ["Tutorial"] = true })));
        _server.Step();
        var properties = honest.Relay.CurrentRoom.CustomProperties;
        Assert.Equal((_server.Seed, 1, false), (properties["Seed"], properties["C1"], properties["Tutorial"]));

        foreach (var player in (Player[])[spoiler, honest])
        {
            Assert.Null(player.Try(new ChangeTeam(RelayTeam.Red)));
            Assert.Null(player.Try(new ChangePlayer(Ready)));
        }
        Assert.NotNull(honest.Try(Start()));
        _server.Pass(11);
        Assert.True(honest.Relay.IsMasterClient);
        // A master who was replaced for being slow may have been about to start the match.
        Assert.Null(spoiler.Try(Start()));
        Assert.NotNull(honest.Relay.Match);
        // Whoever loses can't begin anew.
        foreach (var player in (Player[])[spoiler, honest])
            Assert.Equal(RelayError.NameTaken, player.Try(Start())?.Code);
    }

    /// <summary>A room's table is as large as a client can read. Whoever fills it would keep others out, and the next master's bots.</summary>
    [Fact]
    public void NobodyFillsTheTableOfTheRoom()
    {
        var (spoiler, honest, room) = FindMatch();
        var unset = new PropertyTable(Enumerable.Range(0, 1815).ToDictionary(index => $"{index:0000000}", object? (_) => null));
        foreach (var (key, free) in ((string, int)[])[("BotPlayers", 0), ("invented", 0), ("invented", 500)])
            spoiler.Try(new EnterRoom(room, true, "", new() { CustomRoomProperties = Filled(key, free) }, [], "", []));
        Assert.Null(spoiler.Try(new EnterRoom(room, true, "", new() { CustomRoomProperties = unset }, [], "", [])));
        // The server puts back what a room needs, so the last one ends up a little larger than it was allowed to be.
        foreach (var free in (int[])[500, Limits.PropertiesBytes / 4 * 3])
            spoiler.Try(new ChangeRoom(new(Filled("invented", free)) { ["Tutorial"] = null }));
        honest.Enter(room);
        // The server's corrections would make this longer than the others can read.
        spoiler.Try(new ChangeRoom(new(unset) { ["BotPlayers"] = """[{"Skin":"pyro"}]""" }));
        spoiler.Try(new LeaveRoom(MayComeBack: false));
        var bots = string.Join(',', Enumerable.Repeat("""{"Skin":"pyro"}""", 5));
        Assert.Null(honest.Try(new ChangeRoom(new() { ["BotPlayers"] = $"[{bots}]" })));

        // Besides key and text, the table takes five bytes.
        static PropertyTable Filled(string key, int free) => new() { [key] = "null".PadRight(Limits.PropertiesBytes - key.Length - 5 - free) };
    }

    /// <summary>Matchmaking has put both into the Red team, and the master has never taken a side.</summary>
    [Fact]
    public void AMasterPlaysForNoOtherTeam()
    {
        var (master, friend, room) = FindMatch();
        master.Enter(room);
        Assert.Null(friend.Enter(room).Try(new ChangeTeam(RelayTeam.Red)));
        Assert.Null(friend.Try(new ChangePlayer(Ready)));
        Assert.EndsWith("belongs to the other team.", master.Try(Start(config =>
        {
            (config.Players![0], config.Players[1]) = (config.aiPlayers![0], new());
            (config.aiPlayers[0].actorID, config.aiPlayers[1].actorID) = (1, -1);
        }))?.Message);
        Assert.Null(master.Try(Start()));
    }

    [Fact]
    public void AMasterLeavesNobodyOutAndGivesNobodyALesserSeat()
    {
        var (master, victim, _) = Match();
        Assert.Null(victim.Try(new ChangePlayer(Ready)));
        Assert.NotNull(master.Try(Start(config => config.Players![3].PlayerType = PlayerType.Spectator)));
        Assert.NotNull(master.Try(new StartMatch([1, 2], null)));
        // With four seats, two would play two and be paid for a whole match.
        Assert.NotNull(master.Try(Start(config => (config.Players, config.aiPlayers) = (config.Players![..4], config.aiPlayers![..4]))));
        // The second arena is the right one, with a lesson's buildings.
        foreach (var map in (string[])["training-ground", "broken-canopy"])
        {
            var lesson = Start(config => (config.Map.Guid, config.MapObjectivePointsData.Guid) = (map, "training-ground-layout"));
            Assert.EndsWith("or the arena is a lesson's.", master.Try(lesson)?.Message);
        }

        // Forgotten players are seated all the same, and under their own names; so are bots that are missing or no good.
        Assert.Null(master.Try(Start(config =>
        {
            (config.Seed, config.isAIEnabled, config.aiPlayers![1].Username) = (99, false, "Loser");
            (config.Players![3], config.aiPlayers[3].actorID) = (new() { actorID = 2 }, -1);
            (config.aiPlayers[0].PlayerType, config.aiPlayers[2], config.aiPlayers[4].Team) = (PlayerType.Spectator, null!, Team.None);
            config.aiPlayers[5].KillstreakData = new() { Guid = "pyro" };
        })));
        var played = PublishedConfiguration.Read(victim.Relay.Match!.Configuration, new());
        Assert.Equal((_server.Seed, true), (played.Seed, played.isAIEnabled));
        Assert.Equal([(NameOf(master), 1), (NameOf(victim), 2)], played.Players!.Where(seat => seat.actorID > 0).Select(seat => (seat.Username, seat.actorID)));
        Assert.Equal(victim.Relay.Match.Actors, played.GetActors());
        foreach (var team in (Team[])[Team.Red, Team.Blue])
            Assert.Equal(3, played.aiPlayers!.Count(seat => seat?.Team == team));

        static string? NameOf(Player player) => player.Info.PlayerProfile!.DisplayName;
    }

    /// <summary>Two friends of unlike strength would win or lose by whose machine is quicker, and a beginner would always lose beside a veteran.</summary>
    [Theory]
    [InlineData(0, 1360)]
    [InlineData(1, 1360)]
    [InlineData(0, 3000)]
    public void TheBotsFitBothFriendsWhoeverOpensTheRoom(int opener, int veteran)
    {
        Player[] players = [_server.Join(), _server.Join()];
        foreach (var (player, rating) in players.Zip((int[])[1100, veteran]))
            _server.Core!.World.Book.Change(player.Id, account =>
                (account["ELO"], account.SkinTotals) = (rating, new() { ["pyro"] = new() { Played = 100 } }));
        var room = MatcherTests.FindRoom(_server, players);
        foreach (var player in (Player[])[players[opener], players[1 - opener]])
        {
            Assert.Null(player.Enter(room).Try(new ChangeTeam(RelayTeam.Red)));
            Assert.Null(player.Try(new ChangePlayer(Ready)));
        }
        Assert.Null(players[opener].Try(Start()));
        var played = PublishedConfiguration.Read(players[0].Relay.Match!.Configuration, new());
        // Neither the weakest nor as strong as their players.
        Assert.All(played.aiPlayers!.Where(seat => seat?.actorID < 0), bot => Assert.InRange(bot.ProfileStatBoosts.HealthMod, -55, -15));
    }

    /// <summary>
    /// Of five friends, two have a bot. As weak as beginners need their enemies, it would lose them four matches of five, also when only one of
    /// the five is a beginner, and in their first matches. Of four friends, one has two bots, which would win as often if they were as strong. So
    /// has one of three if the last comes while the others already look for a second team.
    /// </summary>
    [Theory]
    [InlineData(5, 1000, -35, -20)]
    [InlineData(5, 1600, 1, 35)]
    [InlineData(4, 1000, -65, -45)]
    [InlineData(3, 1000, -50, -36)]
    public void ABotThatStandsInForAFriendIsNoBeginners(int friends, int ratingOfMost, int weakest, int strongest)
    {
        var players = Enumerable.Range(0, friends).Select(_ => _server.Join()).ToArray();
        foreach (var (index, player) in players.Index())
            _server.Core!.World.Book.Change(player.Id, account => account["ELO"] = index == 0 ? 1000 : ratingOfMost);
        var groups = players.SkipLast(1).Select(player => MatcherTests.Search(_server, player)).ToList();
        _server.Pass(friends == 3 ? 13 : 0);
        groups.Add(MatcherTests.Search(_server, players[^1]));
        _server.Pass(13);
        var game = MatcherTests.GameOf(players[0], groups[0]);
        _server.Until(() => players[0].Read($"{game}/readyToBegin").Exists);
        foreach (var (player, group) in players.Zip(groups))
        {
            player.Enter(Room.NameOfMatch(game.Split('/')[^1]));
            Assert.Null(player.Try(new ChangeTeam(group == groups[0] ? RelayTeam.Red : RelayTeam.Blue)));
            Assert.Null(player.Try(new ChangePlayer(Ready)));
        }
        Assert.Null(players[0].Try(Start()));
        var played = PublishedConfiguration.Read(players[0].Relay.Match!.Configuration, new());
        var bots = played.aiPlayers!.Where(seat => seat?.actorID < 0).ToList();
        Assert.Equal(6 - friends, bots.Count);
        Assert.All(bots, bot => Assert.InRange(bot.ProfileStatBoosts.HealthMod, weakest, strongest));
    }

    /// <summary>A group plays with the bots that it was shown, or players would ask again until they got easy ones.</summary>
    [Fact]
    public void NobodyChoosesWhomTheBotsPlay()
    {
        var (master, friend) = (_server.Join(), _server.Join());
        var group = MatcherTests.Search(_server, master);
        Assert.Equal(group, MatcherTests.Search(_server, friend));
        friend.TryWrite($"{group}/skins/~Player1", "duskraptor");
        // Somebody may still come and want the seat.
        Assert.NotNull(master.TryWrite($"{group}/Bots", new[] { Wish(RelayTeam.Red) }));
        _server.Pass(13);
        Assert.Null(master.TryWrite($"{group}/Bots", new[] { Wish(RelayTeam.Red) }));
        Assert.NotNull(master.TryWrite($"{group}/Bots", new[] { Wish(RelayTeam.Red), Wish(RelayTeam.Red) }));
        var shown = friend.Read($"{group}/Bots/0/Skin").Value;
        _server.Pass(3);
        var room = Room.NameOfMatch(MatcherTests.GameOf(master, group).Split('/')[^1]);
        foreach (var player in (Player[])[master, friend])
        {
            Assert.Null(player.Enter(room).Try(new ChangeTeam(RelayTeam.Red)));
            Assert.Null(player.Try(new ChangePlayer(Ready)));
        }

        RelayTeam[] teams = [RelayTeam.Red, RelayTeam.Blue, RelayTeam.Blue, RelayTeam.Blue];
        var lists = new List<string>();
        foreach (var seed in (int[])[1, 5, 11])
        {
            _server.Seed = seed;
            master.Relay.CurrentRoom!.SetCustomProperties(new() { ["BotPlayers"] = Json.Write(teams.Select(Wish)) });
            _server.Until(() => !master.Relay.CurrentRoom.IsChanging);
            lists.AddRange(new[] { master, friend }.Select(player => (string)player.Relay.CurrentRoom!.CustomProperties["BotPlayers"]!));
        }
        var bots = JsonElement.Parse(Assert.Single(lists.Distinct())).EnumerateArray().ToList();
        var skins = bots.ConvertAll(bot => bot.GetProperty("Skin").GetString());
        Assert.Equal((shown, 4), (skins[0], skins.Distinct().Except(["pyro", "duskraptor"]).Count()));
        Assert.All(bots, bot => Assert.InRange(bot.GetProperty("Username").GetString()!.Length, 1, NameRules.MaxLength));

        Assert.Null(master.Try(Start(config =>
        {
            foreach (var bot in config.aiPlayers!.Where(seat => seat?.actorID < 0))
                (bot.CharacterData, bot.Username) = (new() { Guid = "carnotaurus" }, new string('x', 900));
        })));
        var played = PublishedConfiguration.Read(friend.Relay.Match!.Configuration, new()).aiPlayers!.Where(seat => seat?.actorID < 0).ToList();
        Assert.Equal(skins, played.OrderBy(bot => bot.Team == Team.Blue).Select(bot => bot.CharacterData.Guid));
        Assert.All(played, bot => Assert.InRange(bot.Username!.Length, 1, NameRules.MaxLength));

    }

    [Fact]
    public void LeavingAndComingBackBringsNoOtherBots()
    {
        var player = _server.Join();
        var (room, seen) = (MatcherTests.FindRoom(_server, player), new HashSet<string>());
        RelayTeam[] teams = [RelayTeam.Blue, RelayTeam.Red, RelayTeam.Blue, RelayTeam.Red, RelayTeam.Blue];
        for (_server.Seed = 1; _server.Seed < 5; _server.Seed++)
        {
            player.Enter(room, new() { ["Skin"] = "pyro" });
            Assert.Null(player.Try(new ChangeRoom(new() { ["BotPlayers"] = Json.Write(teams.Select(Wish)) })));
            _server.Step();
            var properties = player.Relay.CurrentRoom!.CustomProperties;
            var bots = JsonElement.Parse((string)properties["BotPlayers"]!).EnumerateArray().OrderBy(bot => bot.GetProperty("Team").GetInt32());
            seen.Add($"{properties["Seed"]}: {string.Join(", ", bots.Select(bot => bot.GetProperty("Skin").GetString()))}");
            teams = [.. teams.Order()];
            player.Leave();
        }
        Assert.Single(seen);
    }

    /// <summary>All that one member writes is shown to the others at once.</summary>
    [Fact]
    public void AGroupIsToldNothingThatItsScreensCantShow()
    {
        var (creator, spoiler) = (_server.Join(), _server.Join());
        var group = MatcherTests.Search(_server, creator);
        Assert.Equal(group, MatcherTests.Search(_server, spoiler));
        foreach (var (field, value) in ((string, object)[])[("isSquad", true), ("counter", 12), ("playerCount", 3), ("skins/~RoomCreator", "pyro")])
            Assert.True(spoiler.TryWrite($"{group}/{field}", value) is not null, $"{field} may be {value}.");
        Assert.Null(spoiler.TryWrite($"{group}/displayNames/~Player1", "\u3164"));
        Assert.Equal(spoiler.Info.PlayerProfile!.DisplayName, creator.Read($"{group}/displayNames/~Player1").Value);

        _server.Pass(13);
        var unreadable = new Dictionary<string, object?>
        {
            ["Id"] = new string('x', 900),
            ["Skin"] = "pyro",
            ["Team"] = "none",
            ["Level"] = "high",
            ["Username"] = "\u200B\n",
        };
        Assert.Null(spoiler.TryWrite($"{group}/Bots", new[] { unreadable }));
        Assert.Equal(["Skin", "Team", "Username"], creator.Read($"{group}/Bots/0").Children.Select(field => field.Key));
        Assert.Equal(("Bot", 1L), (creator.Read($"{group}/Bots/0/Username").Value, creator.Read($"{group}/Bots/0/Team").Value));
    }

    /// <summary>Nobody waits for a player who was away, even after the return: the others may be loading already.</summary>
    [Theory]
    [InlineData("gets ready", 0)]
    [InlineData("is cut off", 0)]
    [InlineData("leaves", 0)]
    [InlineData("", 8)]
    public void AHurriedStartWaitsForThoseOnTheWay(string friendThen, double secondsMore)
    {
        var (master, friend, room) = Match();
        master.Client.Request(Start(), failed: error => Assert.Fail(error.Message));
        _server.Pass(1);
        Assert.Null(master.Relay.Match);
        if (friendThen == "gets ready")
            Assert.Null(friend.Try(new ChangePlayer(Ready)));
        else if (friendThen == "is cut off")
            friend.Client.CutLine();
        else if (friendThen == "leaves")
        {
            friend.Leave();
            // Each return would hold up the others, and bring a number that a master could seat besides the old one.
            Assert.Equal(RelayError.NotAllowed, friend.Try(new EnterRoom(room, true, "", null, [], "", []))?.Code);
        }
        _server.Pass(secondsMore + 0.2);
        Assert.NotNull(master.Relay.Match);
    }

    /// <summary>The first two players are on the Red team, with a bot beside them and three against them.</summary>
    private static StartMatch Start(Action<RuntimeConfig>? change = null)
    {
        var config = ShortMatch.Configuration([]);
        foreach (var (seat, actor) in ((int, int)[])[(1, 1), (3, 2)])
            (config.Players![seat] = config.aiPlayers![seat]).actorID = actor;
        change?.Invoke(config);
        return new(config.GetActors(), PublishedConfiguration.Write(config));
    }

    /// <summary>Two whom the matcher has put into one team, in their room; the first is ready.</summary>
    private (Player First, Player Second, string Room) Match()
    {
        var (first, second, room) = FindMatch();
        foreach (var player in (Player[])[first, second])
            Assert.Null(player.Enter(room).Try(new ChangeTeam(RelayTeam.Red)));
        Assert.Null(first.Try(new ChangePlayer(Ready)));
        return (first, second, room);
    }

    private static Dictionary<string, object?> Wish(RelayTeam team) =>
        new() { ["Skin"] = "carnotaurus", ["Username"] = new string('x', 700), ["Team"] = (int)team };

    private (Player First, Player Second, string Room) FindMatch()
    {
        Player[] players = [_server.Join(), _server.Join()];
        return (players[0], players[1], MatcherTests.FindRoom(_server, players));
    }
}
