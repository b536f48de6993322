using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Services;

/// <summary>Looks for a match as the game does, up to its room.</summary>
internal sealed class Searcher
{
    public const int Seats = 6;

    private static readonly string[] Skins = ["pyro", "carnotaurus", "duskraptor"];

    private readonly string _region;

    public Searcher(ServerRoute route, string region)
    {
        (Client, _region) = (new(route), region);
        SignIn();
    }

    public ServiceClient Client { get; }

    private DatabaseReference Records => Client.Database.Root;

    /// <summary>Each region's players meet in one match.</summary>
    public static async Task<List<ServiceClient>> StartMatches(List<Searcher> searchers)
    {
        var clients = searchers.ConvertAll(searcher => searcher.Client);
        await RelayLoad.Until(clients, client => client.Relay.IsConnected);
        searchers.ForEach(searcher => searcher.Search());
        await RelayLoad.Until(clients, client => client.Relay.CurrentRoom?.Players.Count(player => player.Team != RelayTeam.None) == Seats);
        foreach (var client in clients)
            client.Relay.SetPlayerProperties(new() { [PlayerKeys.IsReady] = true });
        foreach (var master in clients.Where(client => client.Relay.IsMasterClient))
        {
            var config = Configuration(master.Relay.CurrentRoom!);
            master.Relay.StartMatch(config.GetActors(), PublishedConfiguration.Write(config), Fail);
        }
        await RelayLoad.Until(clients, client => client.Relay.Match is not null);
        return clients;
    }

    /// <summary>Tries until it succeeds, because hundreds of players sign in at once.</summary>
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
}
