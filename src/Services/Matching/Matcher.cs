namespace Thornmaw.Services;

/// <summary>
/// Brings players together through records of the realtime database: entries become groups of up to three, groups become
/// games of two, and a complete game is told to begin. Nobody waits for players who cannot come.
/// </summary>
internal sealed class Matcher
{
    private const int GroupWait = 10;
    private const int GameWait = 15;
    private const int KeptSeconds = 600;
    private static readonly string[] Seats = ["~RoomCreator", "~Player1", "~Player2"];

    private readonly ServiceCore _core;
    private readonly DatabaseServer _database;
    private readonly bool _isAlone;
    private readonly Dictionary<string, WaitingGroup> _groups = [];
    private readonly Dictionary<string, WaitingGame> _games = [];
    private readonly Queue<(double Time, string[] Path)> _finished = new();

    public Matcher(ServiceCore core, DatabaseServer database, ServiceOptions options)
    {
        (_core, _database, _isAlone) = (core, database, options.IsAlone);
        core.OnTick(Step);
    }

    private void Step()
    {
        if (_database.Find("Matches", "group_entries") is { } entries)
            foreach (var (key, entry) in entries.Children)
                if (entry.Find(["groupId"]) is null && Text(entry, "backendId") is { } player)
                    Place(key, player, Text(entry, "regionKey") ?? "");
        foreach (var (id, group) in _groups.ToArray())
            StepGroup(id, group);
        foreach (var (id, game) in _games.ToArray())
            StepGame(id, game);
        while (_finished.TryPeek(out var old) && Now - old.Time > KeptSeconds)
            _database.Set(null, _finished.Dequeue().Path);
    }

    private void Place(string entry, string player, string region)
    {
        var (id, group) = _groups.FirstOrDefault(pair => pair.Value.Region == region
            && pair.Value.Players.Count < Seats.Length && !pair.Value.Players.Contains(player));
        if (group is null)
        {
            (id, group) = (DataPath.NewKey(), new WaitingGroup(region, Now));
            _groups.Add(id, group);
        }
        _database.Set(player, "Matches", "groups", id, "backendIds", Seats[group.Players.Count]);
        group.Players.Add(player);
        _database.Set(id, "Matches", "group_entries", entry, "groupId");
    }

    private void StepGroup(string id, WaitingGroup group)
    {
        // The creator's counter runs to 10 while it waits; a higher value says that the group wants to go at once.
        var counter = _database.Find("Matches", "groups", id, "counter")?.Value as long? ?? 0;
        if (group.Players.Count < Seats.Length && counter < GroupWait && Now - group.Since < GroupWait + 2 && !NobodyElseCanCome(group.Players.Count))
            return;
        _groups.Remove(id);
        var wantsBots = counter >= GroupWait + 2;
        var (gameId, game) = wantsBots
            ? default
            : _games.FirstOrDefault(pair => pair.Value.Region == group.Region && pair.Value is { IsOpen: true, Groups.Count: 1 });
        if (game is null)
        {
            (gameId, game) = (DataPath.NewKey(), new WaitingGame(group.Region, Now, IsOpen: !wantsBots));
            _games.Add(gameId, game);
        }
        _database.Set(id, "Matches", "games", gameId, "groupIds", game.Groups.Count == 0 ? "~GameCreator" : "~Group1");
        game.Groups.Add(id);
        game.Players += group.Players.Count;
        var entry = DataPath.NewKey();
        _database.Set(gameId, "Matches", "game_entries", entry, "gameId");
        _database.Set(entry, "Matches", "groups", id, "gameEntryId");
        foreach (var path in new string[][] { ["Matches", "groups", id], ["Matches", "game_entries", entry], ["Matches", "games", gameId] })
            _finished.Enqueue((Now, path));
    }

    private void StepGame(string id, WaitingGame game)
    {
        var counters = _database.Find("Matches", "games", id, "counter")?.Children.Values.Select(value => value.Value as long? ?? 0).ToList() ?? [];
        var isOver = counters.Exists(counter => counter >= GameWait) || Now - game.Since >= GameWait + 2;
        if (game is { IsOpen: true, Groups.Count: < 2 } && !isOver && !NobodyElseCanCome(game.Players))
            return;
        _games.Remove(id);
        _database.Set(true, "Matches", "games", id, "readyToBegin");
    }

    private bool NobodyElseCanCome(int players) => _isAlone || _core.SignedIn <= players;

    private double Now => _core.Time.GetElapsedTime(0).TotalSeconds;

    private static string? Text(DataNode node, string key) => node.Find([key])?.Value as string;

    private sealed record WaitingGroup(string Region, double Since)
    {
        public List<string> Players { get; } = [];
    }

    private sealed record WaitingGame(string Region, double Since, bool IsOpen)
    {
        public List<string> Groups { get; } = [];
        public int Players { get; set; }
    }
}
