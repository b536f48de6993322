using System.Text.Json;
using Microsoft.Data.Sqlite;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>What a match brings depends only on the server's own run of it.</summary>
public sealed class RefereeTests : IDisposable
{
    private const string Reward = "ParseEndGameStatsAndRewardSingle";
    private const string Rate = "PostGameUpdatePlayerRank";
    private const string Remember = "AddUserMatchHistory";
    private const string CountBatch = "ProcessRealtimeDatabaseEvents";

    private readonly DrivenServer _server = new(ShortMatch.Content, isStored: true);

    public void Dispose() => _server.Dispose();

    [Fact]
    public void AClaimedWinGetsTheLosersResultAndAWatcherNothing()
    {
        var players = Meet(2);
        var room = players[0].Relay.CurrentRoom!.Name;
        _server.Developers.Add(_server.Join("the secret of a developer").Id);
        var watcher = _server.Join("the secret of a developer").Enter(room, new() { ["Spectator"] = true });
        var match = new ShortMatch(_server, players).Play(10);
        foreach (var script in (string[])[Reward, Rate, Remember])
            Assert.Equal("This match has not ended.", players[0].TryRun(script, new { Winner = 1 }).Error?.Message);

        match.Play();
        var (winner, loser) = match.Winner == Team.Blue ? (players[0], players[1]) : (players[1], players[0]);
        winner.Run(Remember, new { RedStats = new[] { new { Skin = -1 } } });
        Assert.Equal((1016, 996), (winner.Statistic("ELO"), loser.Statistic("ELO")));
        var lie = new { Winner = match.Winner == Team.Blue ? 2 : 1, BlueStats = new[] { new { BackendId = loser.Id, Kills = 99 } } };
        for (var attempt = 0; attempt < 2; attempt++)
            Assert.Equal(996, loser.Run(Rate, lie).GetProperty("NewRank").GetInt32());
        Assert.True(TokensIn(loser.Run(Reward, lie)) < TokensIn(winner.Run(Reward)));
        foreach (var script in (string[])[Reward, Rate, Remember])
            Assert.NotNull(watcher.TryRun(script, lie).Error);
        Assert.Null(watcher.Data("MatchHistory"));

        var entry = Assert.Single(HistoryOf(loser));
        Assert.Equal(((int)match.Winner!, room), (entry.GetProperty("Winner").GetInt32(), entry.GetProperty("matchID").GetString()));
        var rows = entry.GetProperty("BlueStats").EnumerateArray().Concat(entry.GetProperty("RedStats").EnumerateArray()).ToList();
        Assert.Equal([players[0].Id, "-1", "-1", players[1].Id, "-1", "-1"], rows.Select(row => row.GetProperty("BackendId").GetString()));
        Assert.Equal(
            ((int[])[0, 2, 4, 1, 3, 5]).Select(seat => (match.Stats[seat].Kills, (int)match.Stats[seat].DamageDone.AsFloat)),
            rows.Select(row => (row.GetProperty("Kills").GetInt32(), row.GetProperty("Damage").GetInt32())));
    }

    [Fact]
    public void ThreePrivateMatchesInARowAreEachRewardedRatedAndCounted()
    {
        var player = _server.Join();
        for (var played = 1; played <= 3; played++)
        {
            var (rating, gold) = (player.Statistic("ELO"), player.Gold);
            new ShortMatch(_server, [player.Enter($"Casual Game PRIVATE_{player.Id}")]).Play();
            // The second is reported only after leaving, the third after a restart.
            if (played == 2)
                player.Leave();
            if (played == 3)
                _server.Restart();
            Assert.Equal(rating, player.Run(Rate).GetProperty("OldRank").GetInt32());
            Assert.Contains(player.Statistic("ELO") - rating, (int[])[16, -4]);
            // Paid before the client asks, and once however often it does. The first match also brings a level of the pass.
            var paid = player.Gold;
            var share = GoldIn(player.Run(Reward));
            player.Run(Reward);
            Assert.Equal((true, paid, paid), (share > 0, gold + share + (played == 1 ? 100 : 0), player.Gold));
            // A video pays once it was watched to its end: begun or skipped, not even at the next start.
            Assert.Null(player.Try("WritePlayerEvent", new PlayerEventRequest { EventName = "player_ad_started" }));
            player.Run("OnLogin_InitPlayerData");
            Assert.Equal(paid, player.Gold);
            Assert.Null(player.Try("WritePlayerEvent", new PlayerEventRequest { EventName = "player_ad_rewarded" }));
            for (var attempt = 0; attempt < 2; attempt++)
                player.Run(Reward);
            Assert.Equal(paid + share, player.Gold);
            Assert.Equal(played, HistoryOf(player).Count);
            Assert.Equal(played, Json.Read<Dictionary<string, HeroTotals>>(player.Data("Stats")!)!["pyro"].Played);
            player.Leave();
        }
        // One challenge was done in the first match. It pays no further level in the others.
        Assert.Equal((1L, "1"), (player.Read($"Players/{player.Id}/Season/1/Challenges/3/Amount").Value, player.Data("PassLevel")));
    }

    [Fact]
    public void ALineThatBreaksInTheLastSecondCostsNothing()
    {
        var whole = new ShortMatch(_server, Meet(1));
        var began = _server.Clock.GetTimestamp();
        whole.Play();
        var length = _server.Clock.GetElapsedTime(began).TotalSeconds;

        var player = Meet(1)[0];
        var gold = player.Gold;
        Assert.Null(new ShortMatch(_server, [player]).Play(length - 1).Winner);
        player.Client.CutLine();
        _server.Step();
        // The seat is kept for this long.
        _server.Step(121);
        _server.Until(() => player.Client.IsConnected && player.Gold > gold);
        Assert.Contains(player.Statistic("ELO"), (int[])[1016, 996]);
        // The match has ended without the player, and counts as played for a challenge that pays 100.
        Assert.Equal(player.Gold - gold - 100, GoldIn(player.Run(Reward)));
    }

    /// <summary>Bots who take over win for nobody. A bad player, who walks one second in fifty, is paid all the same.</summary>
    [Fact]
    public void WhoeverDoesNotSteerCanOnlyLose()
    {
        var players = Meet(3);
        var gold = players[0].Gold;
        var tick = 0;
        // With the beginners' few structures it could end within a minute. One order counts as half a minute of steering, so all would have played.
        var match = new ShortMatch(_server, players, static config => config.MapObjectivePointsData = new() { Guid = "broken-canopy-learner-layout" })
        {
            Hand = () => ++tick % 3000 < 60 ? new() { Movement = new(0, tick / 3000 % 2 * 2 - 1) } : new() { TapPing = true },
        };
        match[players[1]].Hand = polls => new() { TapPing = polls % 6000 < 2 };
        // A key that stays down, and then a stick that only turns: the hero slides about.
        match[players[2]].Hand = polls => new() { TapPing = true, Movement = new(polls < 900 || polls % 2 == 0 ? 1 : -1, 0) };
        match.Play();
        Assert.True(GoldIn(players[0].Run(Reward)) > 0);
        Assert.Equal(match.Winner == Team.Blue ? 1016 : 996, players[0].Statistic("ELO"));
        foreach (var (player, team) in ((Player, Team)[])[(players[1], Team.Red), (players[2], Team.Blue)])
        {
            Assert.Contains("hardly played your hero", player.TryRun(Reward).Error?.Message);
            Assert.Equal((match.Winner == team ? 1000 : 996, gold), (player.Statistic("ELO"), player.Gold));
            Assert.All(player.Read($"Players/{player.Id}/Season/1/Challenges").Children, challenge => Assert.Equal(0L, challenge.Child("Amount").Value));
        }
    }

    /// <summary>The player takes a step at the start and one a minute later. What the bot wins in between isn't the player's.</summary>
    [Fact]
    public void WhoeverLetsABotPlayMostOfTheMatchEarnsNothing()
    {
        var player = Meet(1)[0];
        var tick = 0;
        new ShortMatch(_server, [player]) { Hand = () => ++tick % 3600 < 60 && tick < 7200 ? new() { Movement = new(0, tick < 60 ? -1 : 1) } : default }.Play();
        Assert.Contains("hardly played your hero", player.TryRun(Reward).Error?.Message);
    }

    /// <summary>With bots, the server fills the other team. Without, the five that this client brings along don't play.</summary>
    [Fact]
    public void WithoutBotsAMatchAgainstNobodyPaysNothing()
    {
        ShortMatch.Content.TitleData["IsAIEnabled"] = "false";
        try
        {
            var player = Meet(1)[0];
            new ShortMatch(_server, [player]).Play(1);
            Assert.Contains("has not seen this match to its end", player.TryRun(Reward).Error?.Message);
        }
        finally
        {
            ShortMatch.Content.TitleData["IsAIEnabled"] = "true";
        }
    }

    /// <summary>Along a slanting lane, one key is held and the other tapped.</summary>
    [Fact]
    public void AHeroThatTurnsAllTheTimeOnItsWayIsPlayed()
    {
        var player = Meet(1)[0];
        var tick = 0;
        new ShortMatch(_server, [player]) { Hand = Walk }.Play();
        Assert.True(GoldIn(player.Run(Reward)) > 0);

        Input Walk()
        {
            var way = ++tick / 300 % 2 * 2 - 1;
            return new() { Movement = new(tick / 10 % 2 * way, way) };
        }
    }

    /// <summary>Two people would otherwise make each other champions, in as many rooms as they like.</summary>
    [Fact]
    public void OnlyMatchmakingsRoomsCountAndOneMatchAtATime()
    {
        var player = _server.Join("the secret of one in many places").Enter("own room");
        new ShortMatch(_server, [player]).Play();
        Assert.Equal("The server has not seen this match to its end, so it counts for nobody.", player.TryRun(Reward).Error?.Message);

        player.Leave();
        new ShortMatch(_server, [player.Enter($"Casual Game PRIVATE_{player.Id}_1")]).Play(10);
        var twin = _server.Join("the secret of one in many places").Enter($"Casual Game PRIVATE_{player.Id}_2");
        Assert.True(player.Relay.InRoom);
        new ShortMatch(_server, [twin]).Play();
        twin.Run(Reward);
        Assert.False(player.Relay.InRoom);
        Assert.Equal(1, Json.Read<Dictionary<string, HeroTotals>>(twin.Data("Stats")!)!["pyro"].Played);
    }

    [Fact]
    public void AMatchBeginsOnlyWhenTheStoreKeepsItAndIsBookedAgainUntilItDoes()
    {
        var players = Meet(2);
        using var disk = new SqliteConnection($"Data Source={_server.StorePath};Pooling=False");
        disk.Open();
        Fill();
        var config = ShortMatch.Configuration(players);
        for (var attempt = 0; attempt < 2; attempt++)
            Assert.Equal(ServiceError.NotKept, players[0].Try(new StartMatch(config.GetActors(), PublishedConfiguration.Write(config)))?.Code);
        _server.Logged.Clear();
        Execute("DROP TRIGGER full");

        var (match, gold) = (new ShortMatch(_server, players).Play(20), players[1].Gold);
        Fill();
        match.Play();
        Assert.Equal(ServiceError.NotKept, players[0].Try("ExecuteCloudScript", new ScriptRequest { FunctionName = Reward })?.Code);
        players[0].Leave();
        _server.Pass(30);
        Assert.Equal(gold, players[1].Gold);
        Execute("DROP TRIGGER full");
        _server.Pass(4);
        foreach (var player in players)
        {
            Assert.Equal(player.Gold, gold + GoldIn(player.Run(Reward)) + (player == players[0] ? 100 : 0));
            Assert.Single(HistoryOf(player));
        }

        void Fill() => Execute("CREATE TRIGGER full BEFORE INSERT ON profiles BEGIN SELECT RAISE(ABORT, 'There is no room.'); END");

        void Execute(string statement)
        {
            using var command = disk.CreateCommand();
            command.CommandText = statement;
            command.ExecuteNonQuery();
        }
    }

    /// <summary>After the player has left, the seed decides how the bots finish, so that both outcomes are seen.</summary>
    [Fact]
    public void LeavingAMatchEscapesNoLossAndEarnsNoWin()
    {
        var changes = new List<int?>();
        while (changes.OfType<int>().Distinct().Count() < 2 && changes.Count < 30)
            changes.Add(RatingChange(changes.Count, 62, player => player.Leave()));
        Assert.Equal([-4, 0], changes.OfType<int>().Distinct().Order());
        Assert.Equal(0, RatingChange(changes.IndexOf(-4), 62, _ => _server.Restart()));
        Assert.Equal(0, RatingChange(changes.IndexOf(-4), 10, player => player.Leave()));

        // Null if the player was paid: whoever leaves in a match's last seconds, when all is decided, has played it.
        int? RatingChange(int seed, double seconds, Action<Player> end)
        {
            _server.Seed = seed;
            var player = Meet(1)[0];
            new ShortMatch(_server, [player]).Play(seconds);
            end(player);
            return player.TryRun(Reward).Error is null ? null : player.Statistic("ELO") - 1000;
        }
    }

    [Fact]
    public void ChallengesMoveByWhatHappenedAndPassRewardsArePaidOnce()
    {
        var player = Meet(1)[0];
        var (season, gold) = ($"Players/{player.Id}/Season/1", player.Gold);
        SendInventedBatch(player);
        Assert.Equal([0L, 0L, 0L, 0L], Amounts());

        var match = new ShortMatch(_server, [player]).Play(20);
        SendInventedBatch(player);
        SendInventedBatch(player);
        Assert.InRange(Amounts()[0], 1, 14);
        // A match that is left has not been played.
        Assert.Equal([0L, 0L, 0L], Amounts()[1..]);
        match.Play();
        gold += GoldIn(player.Run(Reward));
        Assert.Equal([0L, 1L, 1L], Amounts()[1..]);
        Assert.False(player.Read($"GameEvents/{player.Id}").Exists);
        Assert.Equal(("1", gold + 100, 1), (player.Data("PassLevel"), player.Gold, player.Read($"{season}/Rewards").ChildrenCount));
        player.Run("ResetSingleChallenges");
        Assert.Equal([0L, 1L, 0L], Amounts()[1..]);

        // The reward has been shown; the next sign-in must neither show nor pay it again.
        Assert.Null(player.TryWrite($"{season}/Rewards", null));
        player.Run("OnLogin_InitPlayerData");
        Assert.Equal((gold + 100, false), (player.Gold, player.Read($"{season}/Rewards").Exists));

        var tokens = player.Inventory.VirtualCurrency["BT"];
        var (currency, price) = _server.Content.Store("season").Single(offer => offer.ItemId == "battle_pass").VirtualCurrencyPrices.Single();
        Assert.Null(player.Try("PurchaseItem",
            new PurchaseRequest { StoreId = "season", ItemId = "battle_pass", VirtualCurrency = currency, Price = (int)price }));
        Assert.Equal((tokens + 7, "BT"), (player.Inventory.VirtualCurrency["BT"], player.Read($"{season}/Rewards/0/ItemID").Value));

        long[] Amounts() => [.. player.Read($"{season}/Challenges").Children.Select(challenge => (long)challenge.Child("Amount").Value!)];
    }

    [Fact]
    public void ChallengesCountWhatTheHerosOwnFiguresSay()
    {
        using var scope = AssetDatabase.UseOnThisThread(ShortMatch.Content.MatchAssets);
        var playback = new MatchPlayback(null!, ShortMatch.Configuration([]), ShortMatch.Content);
        var deeds = playback.PlayBots();
        foreach (var (seat, _, _, stats, _) in playback.Outcome!.Heroes)
        {
            Assert.Equal(
                [stats.Level, stats.Kills, stats.Assists, stats.CampsDefeated, stats.ObjectivesDestroyed],
                ((string[])[Deed.AbilityUpgraded, Deed.Kill, Deed.Assist, Deed.CampCaptured, Deed.ObjectiveDestroyed])
                    .Select(name => deeds.Count(deed => (deed.Seat, deed.Name) == (seat, name))));
        }
    }

    [Fact]
    public void AConfigurationIsCheckedBeforeItIsBelieved()
    {
        var player = _server.Join().Enter("checked");
        _server.Join().Enter("checked", new() { ["Spectator"] = true });
        player.Relay.SetTeam(RelayTeam.Blue);
        (Action<RuntimeConfig> Change, string Reason)[] cases =
        [
            (config => config.Map.Guid = "no-such", "There is no Map 'no-such'."),
            (config => config.aiPlayers![1].CharacterData.Guid = "grazer", "There is no HeroData 'grazer'."),
            (config => config.Players![0].Team = Team.Red, "Player 1 belongs to the other team."),
            (config => SeatAsHuman(config, -1), "Its two lists disagree about seat 1."),
            (config => SeatAsHuman(config, 2), "The room has no player 2."),
            (config => SeatAsHuman(config, 9), "The room has no player 9."),
            (config => (config.aiPlayers![1].actorID, config.aiPlayers[1].PlayerType) = (1, PlayerType.Spectator), "Its two lists disagree about seat 1."),
            (config => config.aiPlayers![2].actorID = 1, "A player has two seats."),
            (config => config.isCampaignEnabled = true, "A mission is played on one machine."),
        ];
        foreach (var (change, reason) in cases)
            Assert.EndsWith(reason, Start(change)?.Message);
        Assert.EndsWith("It can't be read.", player.Try(new StartMatch([1], "anything"))?.Message);
        // A player's own choice may have been withdrawn meanwhile, and is replaced.
        Assert.Null(Start(config => (config.Players![0].CharacterData.Guid, config.Players[0].KillstreakData.Guid) = ("no-such", "pyro")));
        Assert.Contains(PublishedConfiguration.Read(player.Relay.Match!.Configuration, new()).Players![0].CharacterData.Guid, _server.Content.Start.Items);

        static void SeatAsHuman(RuntimeConfig config, int actor) => (config.Players![1] = config.aiPlayers![1]).actorID = actor;

        ServiceError? Start(Action<RuntimeConfig> change)
        {
            var config = ShortMatch.Configuration([player]);
            change(config);
            return player.Try(new StartMatch(config.GetActors(), PublishedConfiguration.Write(config)));
        }
    }

    /// <summary>The server now runs what players press, so no input may hang it or take it down.</summary>
    [Fact]
    public void WildInputsDoNotHarmTheServer()
    {
        var (player, random) = (_server.Join(), new Random(3));
        string[] heroes = ["pyro", "carnotaurus", "duskraptor", "tracker", "scientist", "dilophosaurus"];
        foreach (var (index, killstreak) in _server.Content.Catalogue("Killstreaks").Index())
        {
            player.Enter($"Casual Game PRIVATE_{player.Id}_{index}");
            new ShortMatch(_server, [player], config =>
            {
                config.MapObjectivePointsData.Guid = "broken-canopy-layout";
                (config.Players![0].CharacterData.Guid, config.Players[0].KillstreakData.Guid) = (heroes[index % heroes.Length], killstreak.ItemId);
            })
            { Hand = WildInput }.Play(12);
            for (var message = 0; message < 200; message++)
                player.Relay.Match!.Inputs.Send(random.GetItems<byte>([0, 0, 1, 2, 127, 255], random.Next(60)));
            _server.Pass(0.2);
            player.Run(CountBatch);
            player.Leave();
        }

        Input WildInput()
        {
            var input = new Input { Ability0 = Coin(), Ability1 = Coin(), Ability2 = Coin(), TapPing = Coin() };
            (input.Movement, input.AbilityAim) = (new(Number(2), Number(2)), new(Number(2), Number(2)));
            input.UpgradeInput = new() { Upgrade = Coin(), AbilityNum = random.GetItems([1, 2, -1, 3, int.MaxValue], 1)[0] };
            input.killstreakInput.KillstreakButton = Coin();
            for (var i = 0; i < KillstreakLocations.locationsSize; i++)
                input.killstreakInput.targetLocations.locations[i] = new(Number(1000), Number(1000), Number(1000));
            return input;
        }

        bool Coin() => random.Next(2) == 0;

        // All that a record may hold. What lies beyond is no input at all.
        FP Number(int limit) => random.GetItems([0, 1, -limit, limit, FP.FromRaw(1)], 1)[0];
    }

    [Fact]
    public void AMatchWithAReplayStaysInTheHistoryAndAChosenTierForTheNextOne()
    {
        var player = _server.Join();
        for (var match = 0; match < 100; match++)
        {
            Book(Team.Blue, $"match {match}", player);
            if (match % 2 == 0)
                player.Run("KeepUserMatchHistory", new KeepMatchRequest { MatchId = $"match {match}" });
        }
        Assert.Equal(
            Enumerable.Range(0, 100).Where(match => match >= 70 || match is >= 10 and < 70 && match % 2 == 0).Select(match => $"match {match}"),
            HistoryOf(player).Select(row => row.GetProperty("matchID").GetString()));

        var highest = player.Statistic("MaxTier");
        Assert.True(highest > 2);
        player.Run("UpdateIndividualRank", new TierProgressData { PlayerId = player.Id, Tier = 1 });
        foreach (var winner in (Team[])[Team.Red, Team.Blue])
        {
            Book(winner, "in the first tier", player);
            Assert.Equal((1, highest), (player.Statistic("Tier"), player.Statistic("MaxTier")));
        }
    }

    [Fact]
    public void AnUpsetMovesRatingsFarAndNoTierMakesItCheaperForTheStrong()
    {
        var (weak, strong) = (_server.Join(), _server.Join());
        _server.Core!.World.Book.Change(strong.Id, static account => (account["ELO"], account["Tier"], account["MaxTier"]) = (1400, 1, 5));
        Book(Team.Blue, "an upset", weak, strong);
        Assert.Equal((1029, 1371), (weak.Statistic("ELO"), strong.Statistic("ELO")));
    }

    /// <summary>
    /// Only friends meet bots of another rating than their own. A beginner whom a veteran carries would rise to where no beginner wins alone.
    /// </summary>
    [Theory]
    [InlineData(850, 9)]
    [InlineData(1000, 16)]
    [InlineData(1150, 9)]
    public void AWinOverBotsOfAnotherRatingBringsLess(int rating, int gain)
    {
        var player = _server.Join();
        _server.Core!.World.Book.Change(player.Id, account => account["ELO"] = rating);
        Book(Team.Blue, "against bots at 1000", player);
        Assert.Equal(rating + gain, player.Statistic("ELO"));
    }

    /// <summary>Books a match without playing it. Its first player is Blue, the second one Red.</summary>
    private void Book(Team winner, string room, params Player[] players)
    {
        var exchange = new MatchExchange(_server.Core!.Relay.Inputs, new int[RoomOptions.MatchSize], null, _server.Clock);
        var outcome = new MatchOutcome(winner, Tick: 1, Seconds: 300, [.. ((Team[])[Team.Blue, Team.Red])
            .Select((team, seat) => new HeroOutcome(seat, team, "pyro", default, WasPlayed: true))]);
        SeatHolder[] humans = [.. players.Select((player, seat) => new SeatHolder(seat, player.Id, player.Statistic("ELO")))];
        var match = new RefereedMatch(exchange, null!, room, 1, 1000, humans, ["Seat 0", "Seat 1"]) { Outcome = outcome };
        _server.Core.Post(() => new MatchBookkeeper(_server.Core.World).Book(match));
    }

    /// <summary>New players whom matchmaking has sent into one room.</summary>
    private Player[] Meet(int count)
    {
        Player[] players = [.. Enumerable.Range(0, count).Select(_ => _server.Join())];
        var room = MatcherTests.FindRoom(_server, players);
        return Array.ConvertAll(players, player => player.Enter(room));
    }

    private static void SendInventedBatch(Player player)
    {
        var events = Enumerable.Repeat<object?>(new Dictionary<string, object?> { ["Name"] = Deed.AbilityUsed }, 1000).ToList();
        Assert.Null(player.TryWrite($"GameEvents/{player.Id}/events", events));
        player.Run(CountBatch);
    }

    private static int GoldIn(JsonElement answer) => answer.GetProperty("Rewards")[0].GetProperty("Value").GetInt32();

    private static int TokensIn(JsonElement answer) => answer.GetProperty("Rewards")[1].GetProperty("Value").GetInt32();

    private static List<JsonElement> HistoryOf(Player player) =>
        [.. Json.Read<JsonElement>(player.Data("MatchHistory")!).GetProperty("History").EnumerateArray()];
}
