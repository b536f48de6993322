using Microsoft.Data.Sqlite;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>The file in which everything lasts, and what may be written into it.</summary>
public sealed class StoreTests : IDisposable
{
    private readonly DrivenServer _server = new(ServerContent.Read(), isStored: true);

    public void Dispose() => _server.Dispose();

    [Fact]
    public void AStoreIsPrivateLockedAndKnowsItsVersion()
    {
        _server.Join();
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(_server.StorePath)!))
            Assert.True(OperatingSystem.IsWindows() || File.GetUnixFileMode(file) == (UnixFileMode.UserRead | UnixFileMode.UserWrite), file);
        Assert.Contains("is in use by another game or server", Assert.Throws<IOException>(_server.Start).Message);

        Tamper("PRAGMA user_version = 99");
        Assert.Contains("A newer version of the game has written it", Assert.Throws<IOException>(_server.Start).Message);
    }

    /// <summary>The former version had no profiles, and programs that know only that one must leave the store alone from now on.</summary>
    [Fact]
    public void AStoreOfTheFormerVersionIsTakenOver()
    {
        var (player, friend) = (_server.Join(), _server.Join());
        Assert.Null(player.Try("AddFriend", new FriendRequest { FriendBackendId = friend.Id }));
        Tamper("DROP TABLE profiles");
        Tamper("PRAGMA user_version = 1");
        _server.Restart();
        Assert.Equal(friend.Id, Assert.Single(player.Call<FriendsResult>("GetFriendsList", new FriendsRequest()).Friends).Profile?.PlayerId);
        _server.Stop();
        using var disk = new SqliteConnection($"Data Source={_server.StorePath};Pooling=False");
        disk.Open();
        using var command = disk.CreateCommand();
        command.CommandText = "PRAGMA user_version";
        Assert.Equal(2L, command.ExecuteScalar());
    }

    [Fact]
    public void ADamagedRowIsNamedAndSkipped()
    {
        var player = _server.Join();
        player.TryWrite($"Players/{player.Id}/Region", "north");
        player.TryWrite($"Players/{player.Id}/matchId", "a match");
        Tamper("INSERT INTO nodes VALUES ('Players/00', '{ half')");
        // As after a crash, which leaves players no time to say that they go.
        Tamper($"INSERT INTO farewells VALUES ('Players/{player.Id}/matchId', NULL)");
        _server.Restart();
        Assert.Null(player.Read("Players/00").Value);
        Assert.Contains("'Players/00'", Assert.Single(_server.Logged));
        Assert.Equal(("north", null), (player.Read($"Players/{player.Id}/Region").Value, player.Read($"Players/{player.Id}/matchId").Value));
    }

    [Fact]
    public void PlayersWhoHaveGoneLeaveTheMemoryAndNotTheStore()
    {
        var (watcher, player) = (_server.Join(), _server.Join());
        player.Quit();
        var database = _server.Core!.World.Database;
        for (var other = 0; other < 200; other++)
            database.Set("north", "Players", $"{other}", "Region");
        _server.Pass(0.1);
        Assert.Equal([watcher.Id], database.Find("Players")!.Children.Keys);
        Assert.Equal("north", watcher.Read("Players/7/Region").Value);

        // A write keeps what else the player has, and what is deleted doesn't come back from the store.
        database.Set("south", "Players", player.Id, "Region");
        Assert.Equal(_server.Content.Challenges.Count, watcher.Read($"Players/{player.Id}/Season/1/Challenges").ChildrenCount);
        database.Set(null, "Players", "7", "Region");
        Assert.Null(database.Find("Players", "7"));
    }

    [Fact]
    public void WhatFriendsSeeOfAnAbsentPlayerIsNeverOutdated()
    {
        var (friend, player) = (_server.Join(), _server.Join());
        player.Quit();
        var database = _server.Core!.World.Database;
        foreach (var region in (string?[])["north", "south", null])
        {
            database.Set(region, "Players", player.Id, "Region");
            for (var other = 0; other < 200; other++)
                database.Set(region ?? "nowhere", "Players", $"{other}", "Region");
            _server.Pass(0.1);
            Assert.Equal(region, friend.Read($"Players/{player.Id}/Region").Value);
            Assert.Equal([friend.Id], database.Find("Players")!.Children.Keys);
        }
        Assert.Equal(ServiceError.InvalidRequest, friend.TryWrite($"Players/{player.Id}/Region", "west")?.Code);
        Assert.Null(friend.Read($"Players/{player.Id}/Region").Value);
    }

    [Fact]
    public void TheSeasonBeginsWithTheStoreAndCountsItsWeeks()
    {
        var player = _server.Join();
        Assert.Equal(_server.Content.Challenges.Count, player.Read("Challenges").ChildrenCount);
        Assert.Equal(_server.Content.PassRewards.Count, player.Read("BattlePassRewards").ChildrenCount);
        foreach (var (days, week) in ((int, int)[])[(6, 1), (2, 2), (90, 15)])
        {
            _server.Clock.Advance(TimeSpan.FromDays(days));
            _server.Restart();
            Assert.Equal($"{week}", _server.Join().Data("WeekId"));
        }
    }

    [Fact]
    public void WhatAClockThatWasAheadHasStoredCountsAsNow()
    {
        _server.Stop();
        _server.Clock.SetBy(TimeSpan.FromDays(400));
        _server.Start();
        var player = _server.Join("one player's own secret");
        player.Run("RequestDailyChest");

        _server.Clock.SetBy(TimeSpan.FromDays(-400));
        _server.Restart();
        player = _server.Join("one player's own secret");
        Assert.StartsWith("Come back in", player.TryRun("RequestDailyChest").Error?.Message);
        _server.Clock.Advance(TimeSpan.FromDays(8));
        player.Run("RequestDailyChest");
        Assert.Equal("2", player.Data("WeekId"));
    }

    [Fact]
    public void SeasonRewardsThatNobodyHasSeenMoveOnWithTheirPlayer()
    {
        const string Secret = "one player's own secret";
        _server.Content.Start.Data["PassLevel"] = "1";
        _server.Join(Secret);
        _server.Content.TitleData["SeasonId"] = "2";
        _server.Restart();
        var player = _server.Join(Secret);
        Assert.Equal("1", player.Read($"Players/{player.Id}/Season/2/Rewards/0/Season").Value?.ToString());
        Assert.False(player.Read($"Players/{player.Id}/Season/1").Exists);

        // The same level pays again in each season.
        var gold = player.Gold;
        _server.Content.PassRewards.ForEach(static reward => reward.Season = 2);
        _server.Core!.World.Book.Change(player.Id, static account => account.SetData("PassLevel", 1));
        player.Run("OnLogin_InitPlayerData");
        Assert.Equal(gold + _server.Content.PassRewards.Single(static reward => reward is { PassLevel: 1, Type: "standard" }).Quantity, player.Gold);
    }

    [Fact]
    public void EveryPlaceHasItsWriterTypeAndSize()
    {
        var (player, other) = (_server.Join().Enter("Casual Game own"), _server.Join().Enter("Casual Game foreign"));
        var nested = new Dictionary<string, object?> { ["a"] = new Dictionary<string, object?> { ["a"] = 1 } };
        (string Path, object? Value)[] allowed =
        [
            ($"Players/{player.Id}/State", 3), ($"Players/{player.Id}/SquadInvites", null), ("Matchmaking/own/BotPlayers", nested),
        ];
        Assert.Null(other.TryWrite($"Players/{other.Id}/SquadInvites/first", "a squad"));
        Assert.Null(other.TryWrite("ActivityEvents/first", 1));
        var search = new Dictionary<string, object?> { ["backendId"] = other.Id, ["regionKey"] = "here" };
        Assert.Null(other.TryWrite("Matches/group_entries/search", search));
        (string Path, object? Value)[] refused =
        [
            ($"Players/{player.Id}/State/a/a/a/a/a/a/a/a/a", nested), ($"Players/{player.Id}/State", nested), ($"Players/{player.Id}/State", double.NaN),
            ($"Players/{player.Id}/matchId", new string('x', 200)), ($"Players/{player.Id}/Season/1/Rewards", nested), ($"Players/{player.Id}/Season", null),
            ($"Players/{other.Id}/State", 1), ($"Players/{other.Id}/SquadInvites/first", "mine"), ($"Players/{other.Id}/SquadInvites/first", null),
            ("Players/nobody/SquadInvites/first", "a squad"), ("ActivityEvents/first", 2), ($"GameEvents/{player.Id}/more", 1), ("Challenges", null),
            ("Matches/group_entries/search", null), ("Matches/group_entries/forged", search),
            ("Matchmaking/foreign/BotPlayers", nested), ("Matchmaking/invented/BotPlayers", nested), ("Matchmaking/own/BotPlayers", new string('x', 240_000)),
        ];
        Assert.All(allowed, write => Assert.Null(player.TryWrite(write.Path, write.Value)));
        Assert.All(refused, write => Assert.Equal(ServiceError.InvalidRequest, player.TryWrite(write.Path, write.Value)?.Code));

        for (var invite = 0; invite < 100; invite++)
            player.Node($"Players/{other.Id}/SquadInvites").Push().SetValue("a squad");
        player.Leave();
        Assert.Equal(Limits.SquadInvites, other.Read($"Players/{other.Id}/SquadInvites").ChildrenCount);
        Assert.False(other.Read("Matchmaking/own").Exists);
    }

    [Fact]
    public void AWatcherHearsOfAWriteOnceHoweverOftenItAsked()
    {
        var player = _server.Join();
        player.Relay.Disconnect();
        for (var watch = 0; watch < 100; watch++)
            player.Client.Request(new WatchNode(watch % 2 == 0 ? $"Players/{player.Id}" : $"Players/{player.Id}/State"));
        _server.Pass(0.1);
        var received = player.Client.ReceivedCount;
        player.TryWrite($"Players/{player.Id}/State", 1);
        Assert.Equal(2, player.Client.ReceivedCount - received);
    }

    [Fact]
    public void TheEventLogTellsWhatAPlayerDidAndWhichScriptsRan()
    {
        var player = _server.Join();
        player.Call<object>("WritePlayerEvent", new PlayerEventRequest { EventName = "Store", Timestamp = new(2027, 2, 3, 0, 0, 0, DateTimeKind.Utc) });
        player.Call<ScriptResult>("ExecuteCloudScript", new ScriptRequest { FunctionName = "RequestMissionChest", GenerateLogEvent = true });
        player.TryRun("RequestDailyChest");
        _server.Stop();
        using var store = new Store(_server.StorePath);
        var rows = store.ReadRows("SELECT name, time, body FROM events WHERE account = @1 ORDER BY number DESC LIMIT 2", player.Id);
        Assert.Equal(("cloud_script", """{"FunctionName":"RequestMissionChest","Error":"There is no such mission."}"""), (rows[0][0], rows[0][2]));
        Assert.Equal(("Store", "1801612800000"), (rows[1][0], rows[1][1]));
    }

    [Fact]
    public void OnlyTheEventLogDoesNotWaitForTheDisk()
    {
        const int Normal = 1, Full = 2;
        using var store = new Store(null);
        var log = new EventLog(store, _server.Clock);
        log.Write("somebody", new() { EventName = "click" });
        Assert.Equal(Normal, store.ReadNumber("PRAGMA synchronous"));
        store.Write("INSERT INTO nodes VALUES ('gold', '1')");
        log.Write("somebody", new() { EventName = "purchase" });
        Assert.Equal(Full, store.ReadNumber("PRAGMA synchronous"));
        store.Rollback();
        Assert.Equal((1, 0), (store.ReadNumber("SELECT COUNT(*) FROM events"), store.ReadNumber("SELECT COUNT(*) FROM nodes")));
        log.Write("somebody", new() { EventName = "click" });
        store.Commit();
        Assert.Equal(Full, store.ReadNumber("PRAGMA synchronous"));
    }

    [Fact]
    public void TheEventLogKeepsItsSize()
    {
        using var store = new Store(null);
        var log = new EventLog(store, _server.Clock);
        for (var written = 0; written < 2500; written++)
            log.Write("somebody", new() { EventName = "noise", Body = new() { ["text"] = new string('x', 16_000) } });
        Assert.InRange(store.ReadNumber("SELECT COUNT(*) FROM events"), 500, 1100);
    }

    /// <summary>A closed terminal refuses every line, and so does a full disk that holds the log.</summary>
    [Fact]
    public void AServerWhoseLogTakesNoMoreLinesGoesOn()
    {
        var clock = new DrivenClock();
        using var core = new ServiceCore(new() { Content = _server.Content, Time = clock, IsDriven = true, Log = Refuse, News = Refuse });
        var client = new ServiceClient(ServerRoute.InProcess(() => core), clock);
        client.Accounts.SignIn(new() { Credential = "one player's own secret", CreateAccount = true }, _ => { }, error => Assert.Fail(error.Report));
        for (var second = 0; second < 5; second++)
        {
            clock.Advance(TimeSpan.FromSeconds(1));
            core.Step();
            client.Dispatch();
        }
        Assert.True(client.Accounts.IsSignedIn);

        static void Refuse(string line) => throw new IOException("No space left on device");
    }

    private void Tamper(string statement)
    {
        _server.Stop();
        using var store = new Store(_server.StorePath);
        store.Write(statement);
        store.Commit();
    }
}
