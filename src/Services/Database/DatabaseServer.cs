namespace Thornmaw.Services;

/// <summary>The realtime database: a tree that clients write and watch. Only data about players survives a restart.</summary>
internal sealed class DatabaseServer
{
    private const int KeptActivities = 256;

    /// <summary>About how many players may be in memory whose game is closed. They were invited, or their match ended without them.</summary>
    private const int AbsentPlayers = 100;

    private const int KeptPresences = 5000;

    private readonly ServiceCore _core;
    private readonly Store _store;
    private readonly DataRules _rules;
    private readonly Action<string> _log;
    private readonly Subscriptions _subscriptions = new();

    /// <summary>By account, so that a player on a new line takes them over from the old one, which may still be open.</summary>
    private readonly Dictionary<string, List<OnDisconnectWrite>> _onDisconnect = [];

    /// <summary>
    /// What friends may see of players who aren't in memory, kept until the player is next written to. It leaves out the season's progress, by
    /// far the largest part: when a full server's lines break, the games of all friends ask at once.
    /// </summary>
    private readonly Dictionary<string, DataNode?> _presences = [];

    private DataNode? _root;
    private DataNode? _keptRoot;

    public DatabaseServer(ServiceCore core, Store store, DataRules rules, Action<string> log)
    {
        (_core, _store, _rules, _log) = (core, store, rules, log);
        core.Handle<WriteNode>(Write);
        core.Handle<ReadNode, NodeValue>((visitor, request) => ValueAt(Readable(visitor, request.Path)));
        core.Handle<WatchNode, NodeValue>(Watch);
        core.Handle<UnwatchNode>((visitor, request) => _subscriptions.Remove(visitor, DataPath.Split(request.Path)));
        core.Handle<SetOnDisconnect>(SetOnDisconnect);
        core.Handle<CancelOnDisconnect>(CancelOnDisconnect);
        core.OnLeave(Leave);
        core.OnTick(ForgetAbsentPlayers);
        core.Relay.RoomClosed += RemoveBotList;
        MakeUpForDisconnects();
    }

    /// <summary>May correct a value that a client writes, before it is stored.</summary>
    public Func<string[], DataNode?, DataNode?> Correct { get; set; } = (_, value) => value;

    public DataNode? Find(params ReadOnlySpan<string> path) => TreeAt(path)?.Find(path);

    /// <summary>Writes for the server itself, without the rules that clients have to follow.</summary>
    public void Set(object? value, params ReadOnlySpan<string> path) => Set(path, DataNode.FromValue(value));

    public void Set(ReadOnlySpan<string> path, DataNode? value)
    {
        var before = Find(path);
        if (DataNode.AreEqual(before, value))
            return;
        _root = DataNode.With(_root, path, value);
        if (path is ["Players", _, ..])
            Save(path[1]);
        _subscriptions.Tell([.. path], before, value);
    }

    /// <summary>Called when the current request has been saved.</summary>
    public void Keep() => _keptRoot = _root;

    /// <summary>Called when the current request was refused, to take back its changes.</summary>
    public void Forget() => _root = _keptRoot;

    private void Write(Visitor visitor, WriteNode request)
    {
        var (path, value) = Writable(visitor, request.Path, request.Value);
        Set(path, Correct(path, value));
        if (path[0] == "ActivityEvents" && Find(path[0]) is { Children.Count: > KeptActivities } activities)
            Set(null, path[0], activities.Children.Keys.First());
    }

    private NodeValue Watch(Visitor visitor, WatchNode request)
    {
        var path = Readable(visitor, request.Path);
        _subscriptions.Add(visitor, path);
        return ValueAt(path);
    }

    private void SetOnDisconnect(Visitor visitor, SetOnDisconnect request)
    {
        var (path, value) = Writable(visitor, request.Path, request.Value);
        if (value is { Value: null })
            throw new RefusedException(ServiceError.InvalidRequest, "Only a plain value can be written on disconnect.");
        var account = visitor.RequireAccount();
        if (!_onDisconnect.TryGetValue(account, out var writes))
            _onDisconnect[account] = writes = [];
        writes.RemoveAll(write => write.Path.AsSpan().SequenceEqual(path));
        // Every match leaves such a write for its bot list, which no longer exists, so these go first.
        if (writes.Count >= Limits.OnDisconnectWrites && writes.RemoveAll(write => write.Path[0] == "Matchmaking") == 0)
            throw new RefusedException(ServiceError.TooManyRequests, "Too many writes wait for the disconnect.");
        writes.Add(new(visitor, path, value));
        // Writes to the player's own presence are saved too, so that the server can carry them out after a crash.
        if (IsOwnPresence(account, path))
            _store.Write("INSERT OR REPLACE INTO farewells VALUES (@1, @2)", DataPath.Join(path), value?.ToJson());
    }

    private void CancelOnDisconnect(Visitor visitor, CancelOnDisconnect request)
    {
        var path = DataPath.Split(request.Path);
        TakeOnDisconnectWrites(visitor, write => write.Path.AsSpan().SequenceEqual(path));
    }

    private void Leave(Visitor visitor)
    {
        var account = visitor.RequireAccount();
        _subscriptions.RemoveAll(visitor);
        foreach (var write in TakeOnDisconnectWrites(visitor, _ => true))
            if (_rules.MayWrite(account, write.Path, TreeAt(write.Path), write.Value))
                Set(write.Path, write.Value);
        Set(null, "GameEvents", account);
    }

    private List<OnDisconnectWrite> TakeOnDisconnectWrites(Visitor visitor, Predicate<OnDisconnectWrite> isMeant)
    {
        var account = visitor.RequireAccount();
        if (!_onDisconnect.TryGetValue(account, out var writes))
            return [];
        var taken = writes.FindAll(write => write.Visitor == visitor && isMeant(write));
        writes.RemoveAll(taken.Contains);
        if (writes.Count == 0)
            _onDisconnect.Remove(account);
        foreach (var write in taken.Where(write => IsOwnPresence(account, write.Path)))
            _store.Write("DELETE FROM farewells WHERE path = @1", DataPath.Join(write.Path));
        return taken;
    }

    private void RemoveBotList(Room room)
    {
        if (room.MatchName is { } match)
            Set(null, "Matchmaking", match);
    }

    /// <summary>The tree, with the player whom the path names. One who isn't there yet comes from the store.</summary>
    private DataNode? TreeAt(ReadOnlySpan<string> path)
    {
        if (path is ["Players", var player, ..] && _root?.Find(path[..2]) is null)
            ReadRows("SELECT path, value FROM nodes WHERE path = @1", (own, value) => _root = DataNode.With(_root, own, value), PathOf(player));
        return _root;
    }

    /// <summary>Their data stays in the store. Otherwise memory would fill up with everybody who has ever played here.</summary>
    private void ForgetAbsentPlayers()
    {
        if (_root?.Find(["Players"])?.Children is not { } players || players.Count <= _core.Visitors.Count + AbsentPlayers)
            return;
        var present = _core.Visitors.Select(static visitor => visitor.AccountId).ToHashSet();
        foreach (var player in players.Keys.Where(player => !present.Contains(player)))
            _root = DataNode.With(_root, ["Players", player], null);
    }

    /// <summary>Writes what players' disconnects would have written if the server hadn't crashed.</summary>
    private void MakeUpForDisconnects()
    {
        ReadRows("SELECT path, value FROM farewells", (path, value) => Set(path, value));
        _store.Write("DELETE FROM farewells");
    }

    private void ReadRows(string query, Action<string[], DataNode?> use, params ReadOnlySpan<object?> values)
    {
        foreach (var row in _store.ReadRows(query, values))
        {
            try
            {
                use(DataPath.Split(row[0]!), row[1] is { } json ? DataNode.FromJson(json) : null);
            }
            catch (FormatException fault)
            {
                _log($"The store's row '{row[0]}' is damaged and was skipped: {fault.Message}");
            }
        }
    }

    private void Save(string player)
    {
        _presences.Remove(player);
        if (_root?.Find(["Players", player]) is { } node)
            _store.Write("INSERT OR REPLACE INTO nodes VALUES (@1, @2)", PathOf(player), node.ToJson());
        else
            _store.Write("DELETE FROM nodes WHERE path = @1", PathOf(player));
    }

    private static string PathOf(string player) => DataPath.Join("Players", player);

    private NodeValue ValueAt(string[] path)
    {
        var isPresence = path is ["Players", _, not "Season", ..] && _root?.Find(path[..2]) is null;
        return new(DataPath.Join(path), (isPresence ? PresenceOf(path[1])?.Find(path[2..]) : Find(path))?.ToValue());
    }

    private DataNode? PresenceOf(string player)
    {
        if (_presences.TryGetValue(player, out var presence))
            return presence;
        ReadRows("SELECT path, CASE WHEN json_valid(value) THEN json_remove(value, '$.Season') ELSE value END FROM nodes WHERE path = @1",
            (_, value) => presence = value, PathOf(player));
        if (_presences.Count >= KeptPresences)
            _presences.Clear();
        return _presences[player] = presence;
    }

    private (string[] Path, DataNode? Value) Writable(Visitor visitor, string pathText, object? plainValue)
    {
        var (path, value) = (DataPath.Split(pathText), DataNode.FromValue(plainValue));
        return _rules.MayWrite(visitor.RequireAccount(), path, TreeAt(path), value)
            ? (path, value)
            : throw new RefusedException(ServiceError.InvalidRequest, $"'{DataPath.Join(path)}' may not be written with this value.");
    }

    private static string[] Readable(Visitor visitor, string pathText)
    {
        var path = DataPath.Split(pathText);
        return DataRules.MayRead(visitor.RequireAccount(), path)
            ? path
            : throw new RefusedException(ServiceError.InvalidRequest, $"'{DataPath.Join(path)}' may not be read.");
    }

    private static bool IsOwnPresence(string account, string[] path) => path is ["Players", var owner, ..] && owner == account;

    private sealed record OnDisconnectWrite(Visitor Visitor, string[] Path, DataNode? Value);
}
