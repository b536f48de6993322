using static Thornmaw.Services.MatchRecords;

namespace Thornmaw.Services;

/// <summary>
/// Brings players together through records of the realtime database: entries become groups of up to three, groups become
/// games of two, and a complete game is told to begin. Nobody waits for players who cannot come, or who have left.
/// </summary>
internal sealed class Matcher
{
    /// <summary>Clients count how long their groups wait. If one stops, the server ends the wait this much later.</summary>
    private const int GraceSeconds = 2;

    /// <summary>How long a game waits for bots in its groups' free seats. A group's first counter says they are there.</summary>
    private const int FirstCounterSeconds = 3;

    /// <summary>How long the records of a game stay readable after it was told to begin.</summary>
    private const int KeptSeconds = 120;

    private readonly ServiceCore _core;
    private readonly DatabaseServer _database;
    private readonly bool _isAlone;
    private readonly BotCast _cast;
    private readonly MatchDraws _draws;
    private readonly List<Group> _forming = [];
    private readonly List<Game> _games = [];
    private readonly Queue<(double Time, Game Game)> _begun = new();

    public Matcher(ServiceCore core, DatabaseServer database, AccountBook book, MatchDraws draws, ServiceOptions options)
    {
        (_core, _database, _isAlone, _cast, _draws) = (core, database, options.IsAlone, new(options.Content), draws);
        database.Correct = (path, value) => path switch
        {
            _ when value is null => null,
            [Matches, Groups, var id, Bots] => CorrectBots(id, value),
            // The other players' screens show this name, so the server writes the real one.
            [Matches, Groups, var id, DisplayNames, var seat] when database.Find(Matches, Groups, id, Members, seat)?.Value is string player =>
                DataNode.FromValue(book.PublicNameOf(player)),
            _ => value,
        };
        core.OnTick(Step);
        core.OnLeave(RemoveEntries);
    }

    private double Now => _core.Time.GetElapsedTime(0).TotalSeconds;

    private IReadOnlyDictionary<string, DataNode> Entries => _database.Find(Matches, GroupEntries)?.Children ?? DataNode.NoChildren;

    /// <summary>The team of each player of a game that was told to begin; null for another id, or one of long ago.</summary>
    public Dictionary<string, RelayTeam>? TeamsOf(string gameId) => BegunGame(gameId)?.Groups
        .SelectMany((group, index) => group.Members.Select(member => (member.Player, index == 0 ? RelayTeam.Red : RelayTeam.Blue)))
        .ToDictionary();

    /// <summary>The game's players know of it, but it was not told to begin.</summary>
    public bool IsForming(string gameId) => _games.Exists(game => game.Id == gameId);

    /// <summary>The bots that the game's groups have been shown, in the order of the groups.</summary>
    public IEnumerable<TeamBots> BotsOf(string gameId) => BegunGame(gameId)?.Groups.Select(group => group.Bots) ?? [];

    private Game? BegunGame(string id) => _begun.FirstOrDefault(begun => begun.Game.Id == id).Game;

    private DataNode CorrectBots(string groupId, DataNode bots)
    {
        var game = _games.Concat(_begun.Select(begun => begun.Game)).FirstOrDefault(game => game.Groups.Exists(group => group.Id == groupId));
        var groups = game?.Groups ?? _forming;
        if (groups.Find(group => group.Id == groupId) is not { } own)
            return bots;
        var others = game?.Groups.FindAll(group => group != own) ?? [];
        return _cast.Correct(bots, _ => own.Bots, others.SelectMany(group => group.Bots.Skins).Concat(others.Append(own).SelectMany(ChosenSkins)));
    }

    private IEnumerable<string?> ChosenSkins(Group group) =>
        _database.Find(Matches, Groups, group.Id, Skins)?.Children.Values.Select(skin => skin.Value as string) ?? [];

    private void Step()
    {
        if (Entries.Count > 0 || _forming.Count > 0 || _games.Count > 0)
            Match();
        while (_begun.TryPeek(out var old) && Now - old.Time > KeptSeconds)
            Delete(_begun.Dequeue().Game);
    }

    private void Match()
    {
        _forming.RemoveAll(group => !DropLeavers(group));
        _games.RemoveAll(game => !DropLeavers(game));
        foreach (var (key, entry) in Entries)
            if (entry.Find([GroupId]) is null && DataRules.OwnerOfEntry(entry) is { } player)
                Place(new Member(player, key), entry.Find([RegionKey])?.Value as string ?? "");
        var idlePlayers = CountIdlePlayers();
        // Players who have a game already join no other group.
        var freePlayers = idlePlayers - _games.Sum(game => game.Groups.Sum(group => group.Members.Count));
        foreach (var group in _forming.FindAll(group => IsComplete(group, freePlayers)))
            Place(group);
        foreach (var game in _games.FindAll(game => IsComplete(game, idlePlayers)))
        {
            _games.Remove(game);
            _begun.Enqueue((Now, game));
            _database.Set(true, Matches, Games, game.Id, ReadyToBegin);
        }
    }

    /// <summary>Players who could be in a game soon, whether they are searching already or not. Some still read the report of their last one.</summary>
    private int CountIdlePlayers() =>
        _isAlone ? 0 : _core.Visitors.Where(visitor => visitor.AccountId is not null && _core.Relay.RoomOf(visitor) is null or { Match.IsOver: true })
            .DistinctBy(visitor => visitor.AccountId).Count();

    private void Place(Member member, string region)
    {
        // One account has one seat: its other entry waits until this one has gone.
        if (_forming.Concat(_games.SelectMany(game => game.Groups)).Any(group => group.Members.Exists(other => other.Player == member.Player)))
            return;
        var group = _forming.Find(group => group.Region == region && group.Members.Count < Seats.Count);
        if (group is null)
            _forming.Add(group = new Group(region, Now, new(_draws.SeedFor(member.Player))));
        _database.Set(member.Player, Matches, Groups, group.Id, Members, Seats[group.Members.Count]);
        group.Members.Add(member);
        _database.Set(group.Id, Matches, GroupEntries, member.Entry, GroupId);
    }

    private bool IsComplete(Group group, int freePlayers)
    {
        if (CounterOf(group) >= GroupWaitSeconds || Now - group.Since >= GroupWaitSeconds + GraceSeconds || IsLastForAGame(group))
            return true;
        var allHaveChosen = _database.Find(Matches, Groups, group.Id, Skins)?.Children.Count >= group.Members.Count;
        return allHaveChosen && (group.Members.Count == Seats.Count || freePlayers <= group.Members.Count);
    }

    /// <summary>
    /// A game is about to begin without a second group, and this one has had time to choose skins. Whoever comes ten seconds after
    /// three quick players would miss them otherwise.
    /// </summary>
    private bool IsLastForAGame(Group group) => Now - group.Since >= GroupWaitSeconds / 2
        && _games.Exists(game => game.Region == group.Region && game is { IsOpen: true, Groups.Count: 1 } && Now - game.Since >= GameWaitSeconds - 1);

    private void Place(Group group)
    {
        _forming.Remove(group);
        var wantsBots = CounterOf(group) >= VersusBotsCounter;
        var game = wantsBots ? null : _games.Find(game => game.Region == group.Region && game is { IsOpen: true, Groups.Count: 1 });
        if (game is null)
            _games.Add(game = new Game(group.Region, Now, isOpen: !wantsBots));
        _database.Set(group.Id, Matches, Games, game.Id, GroupIds, GroupKeys[game.Groups.Count]);
        game.Groups.Add(group);
        game.LastChange = Now;
        _database.Set(game.Id, Matches, GameEntries, group.GameEntry, GameId);
        _database.Set(group.GameEntry, Matches, Groups, group.Id, GameEntryId);
    }

    private bool IsComplete(Game game, int idlePlayers)
    {
        var counters = _database.Find(Matches, Games, game.Id, Counter)?.Children ?? DataNode.NoChildren;
        if (counters.Count < game.Groups.Count && Now - game.LastChange < FirstCounterSeconds)
            return false;
        return !game.IsOpen
            || game.Groups.Count == GroupKeys.Count
            || idlePlayers <= game.Groups[0].Members.Count
            || counters.Values.Any(counter => counter.Value is long and >= GameWaitSeconds)
            || Now - game.Since >= GameWaitSeconds + GraceSeconds;
    }

    /// <summary>Removes members whose entry has gone. The others move up, so one is creator. False if nobody is left.</summary>
    private bool DropLeavers(Group group)
    {
        var staying = group.Members.FindAll(IsWaiting);
        if (staying.Count == group.Members.Count)
            return true;
        var record = _database.Find(Matches, Groups, group.Id);
        var oldSeats = staying.ConvertAll(member => Seats[group.Members.IndexOf(member)]);
        foreach (var field in (string[])[Members, DisplayNames, Skins])
            record = MoveUp(record, field, oldSeats, Seats);
        group.Members = staying;
        if (staying.Count == 0)
            Delete(group);
        else
            _database.Set([Matches, Groups, group.Id], record);
        return staying.Count > 0;

        bool IsWaiting(Member member) => _database.Find(Matches, GroupEntries, member.Entry, GroupId)?.Value as string == group.Id;
    }

    private bool DropLeavers(Game game)
    {
        var staying = game.Groups.FindAll(DropLeavers);
        if (staying.Count == game.Groups.Count)
            return true;
        var record = _database.Find(Matches, Games, game.Id);
        var oldKeys = staying.ConvertAll(group => GroupKeys[game.Groups.IndexOf(group)]);
        foreach (var field in (string[])[GroupIds, Counter])
            record = MoveUp(record, field, oldKeys, GroupKeys);
        game.Groups = staying;
        _database.Set([Matches, Games, game.Id], record);
        return staying.Count > 0;
    }

    /// <summary>The record with a field's kept children moved up. Written as one, so no listener sees half a move.</summary>
    private static DataNode? MoveUp(DataNode? record, string field, List<string> keptKeys, IReadOnlyList<string> keys)
    {
        DataNode? moved = null;
        for (var i = 0; i < keptKeys.Count; i++)
            moved = DataNode.With(moved, [keys[i]], record?.Find([field, keptKeys[i]]));
        return DataNode.With(record, [field], moved);
    }

    /// <summary>Removes a player's entries when the last line ends, even without an on-disconnect write of the client.</summary>
    private void RemoveEntries(Visitor visitor)
    {
        if (_core.Visitors.Any(other => other != visitor && other.AccountId == visitor.AccountId))
            return;
        foreach (var (key, entry) in Entries)
            if (DataRules.OwnerOfEntry(entry) == visitor.AccountId)
                _database.Set(null, Matches, GroupEntries, key);
    }

    private void Delete(Game game)
    {
        game.Groups.ForEach(Delete);
        _database.Set(null, Matches, Games, game.Id);
    }

    private void Delete(Group group)
    {
        _database.Set(null, Matches, Groups, group.Id);
        _database.Set(null, Matches, GameEntries, group.GameEntry);
    }

    private long CounterOf(Group group) => _database.Find(Matches, Groups, group.Id, Counter)?.Value as long? ?? 0;

    private sealed record Member(string Player, string Entry);

    private sealed class Group(string region, double since, TeamBots bots)
    {
        public string Id { get; } = DataPath.NewKey();
        public string GameEntry { get; } = DataPath.NewKey();
        public string Region => region;
        public double Since => since;

        /// <summary>In the order of their seats.</summary>
        public List<Member> Members { get; set; } = [];

        public TeamBots Bots => bots;
    }

    private sealed class Game(string region, double since, bool isOpen)
    {
        public string Id { get; } = DataPath.NewKey();
        public string Region => region;
        public double Since => since;

        /// <summary>A second group may join.</summary>
        public bool IsOpen => isOpen;

        public List<Group> Groups { get; set; } = [];
        public double LastChange { get; set; }
    }
}
