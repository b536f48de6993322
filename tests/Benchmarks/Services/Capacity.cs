using System.Diagnostics;
using System.Globalization;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// Fills a server with matches of six players and prints what each costs it. They meet through the matcher, and the referee follows
/// every match, as it does when games are played. Server and players are processes of their own; on one machine the players take more
/// of it than the server does.
/// </summary>
internal static class Capacity
{
    private const int Seats = 6;
    private const int PlayerProcesses = 4;
    private static readonly string[] Skins = ["pyro", "carnotaurus", "duskraptor"];
    private static readonly TimeSpan LookEvery = TimeSpan.FromSeconds(20);

    public static async Task<int> Run(string[] args)
    {
        if (args is ["players", var port, var first, var count])
            return await Play(int.Parse(port), int.Parse(first), int.Parse(count));
        var rooms = args.Length > 0 ? int.Parse(args[0]) : 100;
        var length = TimeSpan.FromSeconds(args.Length > 1 ? int.Parse(args[1]) : 60);
        var data = Directory.CreateTempSubdirectory("thornmaw-capacity-");
        using var server = Attack.Start("attack", "server", data.FullName);
        var address = await server.StandardOutput.ReadLineAsync();
        var crowd = Enumerable.Range(0, PlayerProcesses).Select(index => (From: rooms * index / PlayerProcesses, To: rooms * (index + 1) / PlayerProcesses))
            .Where(part => part.To > part.From)
            .Select(part => Attack.Start("capacity", "players", address!, $"{part.From}", $"{part.To - part.From}")).ToList();
        foreach (var players in crowd)
            if (await players.StandardOutput.ReadLineAsync() is null)
                throw new InvalidOperationException(await players.StandardError.ReadToEndAsync());

        await Task.Delay(LookEvery);
        var (used, clock) = (server.TotalProcessorTime, Stopwatch.StartNew());
        await Task.Delay(length);
        server.Refresh();
        var cores = (server.TotalProcessorTime - used) / clock.Elapsed;
        Console.WriteLine($"{rooms * Seats} players in {rooms} refereed matches: {cores:0.00} cores and {server.WorkingSet64 >> 20} MB");
        var perCore = rooms * Seats / cores;
        Console.WriteLine($"one core for {perCore:0} players, {Environment.ProcessorCount} cores for {perCore * Environment.ProcessorCount:0}");

        var isRefereed = true;
        foreach (var players in crowd)
        {
            players.StandardInput.Close();
            var figures = (await players.StandardOutput.ReadToEndAsync()).Split('\n')[0].Split(' ');
            Console.WriteLine($"inputs there and back: median {figures[0]} ms, 99th percentile {figures[1]} ms, with the wait in a crowded process");
            isRefereed &= figures[2] == "True";
            players.Dispose();
        }
        server.StandardInput.Close();
        await server.WaitForExitAsync();
        data.Delete(recursive: true);
        return isRefereed ? 0 : 1;
    }

    private static async Task<int> Play(int port, int first, int count)
    {
        var all = Enumerable.Range(first * Seats, count * Seats).Select(player => new Searcher(port, $"room {player / Seats}")).ToList();
        var rooms = all.Chunk(Seats).ToArray();
        var clients = all.ConvertAll(searcher => searcher.Client);
        await RelayLoad.Until(clients, client => client.Relay.IsConnected);
        all.ForEach(searcher => searcher.Search());
        await RelayLoad.Until(clients, client => client.Relay.CurrentRoom?.Players.Count(player => player.Team != RelayTeam.None) == Seats);
        foreach (var client in clients)
            client.Relay.SetPlayerProperties(new() { [PlayerKeys.IsReady] = true });
        foreach (var master in clients.Where(client => client.Relay.IsMasterClient))
        {
            var config = Configuration(master.Relay.CurrentRoom!);
            master.Relay.StartMatch(config.GetActors(), PublishedConfiguration.Write(config), Fail);
        }
        await RelayLoad.Until(clients, client => client.Relay.Match is not null);
        Console.WriteLine("ready");

        var players = clients.ConvertAll(client => new LoadPlayer(client.Relay, Input.WireSize, new Hand().Write));
        var (end, looked, refereed) = (Task.Run(Console.In.ReadToEnd), Stopwatch.StartNew(), new HashSet<ServiceClient>());
        for (var next = 0; !end.IsCompleted;)
        {
            foreach (var player in players)
                player.Update(isWarm: true);
            foreach (var client in clients)
                client.Dispatch();
            // A report makes the referee play all that it hasn't yet, so that its work is spread over the match.
            for (; looked.Elapsed / LookEvery * rooms.Length > next; next++)
            {
                var reporter = rooms[next % rooms.Length][0].Client;
                reporter.Accounts.RunScript("PostGameUpdatePlayerRank", null, _ => { }, error =>
                {
                    if (error.Message.Contains("has not ended"))
                        refereed.Add(reporter);
                });
            }
            Thread.Sleep(1);
        }
        var delays = players.SelectMany(player => player.Delays).Order().ToList();
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{delays[delays.Count / 2]:0.0} {delays[delays.Count * 99 / 100]:0.0} {refereed.Count == rooms.Length}"));
        return 0;
    }

    private static void Fail(ServiceError error) => throw new InvalidOperationException(error.Report);

    private static RuntimeConfig Configuration(RelayRoom room)
    {
        var roster = room.Players.Select(player => new RuntimePlayer
        {
            CharacterData = new() { Guid = (string)player.CustomProperties[PlayerKeys.Skin]! },
            Team = player.Team == RelayTeam.Blue ? Team.Blue : Team.Red,
            Username = player.Nickname,
            actorID = player.ActorNumber,
        }).Append(new()).ToArray();
        return new()
        {
            GameConfigData = new() { Guid = "match-rules" },
            Map = new() { Guid = "broken-canopy" },
            MapObjectivePointsData = new() { Guid = "broken-canopy-beginner-layout" },
            isAIEnabled = true,
            Players = roster,
            aiPlayers = [.. roster],
        };
    }

    /// <summary>Goes the way of a game that looks for a match, up to its room.</summary>
    private sealed class Searcher
    {
        private readonly string _region;

        public Searcher(int port, string region)
        {
            _region = region;
            Client = new ServiceClient(ServerRoute.OverNetwork(new Uri($"ws://localhost:{port}"), null));
            SignIn();
        }

        public ServiceClient Client { get; }

        private DatabaseReference Records => Client.Database.Root;

        /// <summary>Until it succeeds: hundreds of players come at once.</summary>
        private void SignIn() => Client.Accounts.SignIn(new() { Credential = Guid.NewGuid().ToString(), CreateAccount = true }, _ =>
        {
            foreach (var script in (string[])["OnLogin_InitPlayerStatistics", "OnLogin_InitPlayerData", "OnLogin_InitPlayerInventory"])
                Client.Accounts.RunScript(script, null, _ => { }, Fail);
            Client.Relay.Connect();
        }, _ => SignIn());

        public void Search()
        {
            var entry = Records.NewEntry();
            entry.SetRawJson(MatchRecords.EntryJson(Client.Accounts.BackendId, null, _region));
            Await(entry, MatchRecords.GroupId, group => Records.Group(group).GetValue(record =>
            {
                var seat = record.Child(MatchRecords.Members).KeyOf(Client.Accounts.BackendId)!;
                var skin = Skins[MatchRecords.Seats.ToList().IndexOf(seat)];
                Records.Group(group).Child($"{MatchRecords.Skins}/{seat}").SetValue(skin);
                Await(Records.Group(group), MatchRecords.GameEntryId, gameEntry =>
                    Await(Records.GameEntry(gameEntry), MatchRecords.GameId, game => AwaitBeginning(game, group, skin)));
            }, Fail));
        }

        private static void Await(DatabaseReference record, string field, Action<string> found)
        {
            var isFound = false;
            record.ValueChanged += value =>
            {
                if (isFound || value.Text(field) is not { } text)
                    return;
                isFound = true;
                found(text);
            };
        }

        private void AwaitBeginning(string game, string group, string skin) => Records.Game(game).ValueChanged += record =>
        {
            if (record.Child(MatchRecords.ReadyToBegin).Value is not true || Client.Relay.InRoom || Client.Relay.IsEntering)
                return;
            var team = record.Child(MatchRecords.GroupIds).KeyOf(group) == MatchRecords.GameCreator ? RelayTeam.Red : RelayTeam.Blue;
            Client.Relay.SetPlayerProperties(new() { [PlayerKeys.Skin] = skin, [PlayerKeys.Stats] = new int[4] });
            Client.Relay.JoinedRoom += () => Client.Relay.SetTeam(team);
            Client.Relay.JoinOrCreateRoom(Room.NameOfMatch(game), new());
        };
    }

    /// <summary>Walks about and uses an ability now and then, so that the referee has a match to play.</summary>
    private sealed class Hand
    {
        private readonly int _start = Random.Shared.Next(1000);
        private int _ticks;

        public void Write(byte[] input)
        {
            var step = _ticks++ + _start;
            var angle = step / 30 * FP.One / 3;
            Input.Write(input, new()
            {
                Movement = new(FPMath.Cos(angle), FPMath.Sin(angle)),
                AbilityAim = new(1, 0),
                Ability1 = step % 90 < 10,
                UpgradeInput = new() { Upgrade = step % 90 == 45, AbilityNum = 1 },
            });
        }
    }
}
