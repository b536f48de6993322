namespace Thornmaw.Services;

/// <summary>The realtime database: a tree that clients write and watch. Only data about players survives a restart.</summary>
internal sealed class DatabaseServer
{
    private const int KeptActivities = 256;

    private readonly Store _store;
    private readonly DataRules _rules;
    private readonly Subscriptions _subscriptions = new();

    /// <summary>By account, so that a player on a new line takes them over from the old one, which may still be open.</summary>
    private readonly Dictionary<string, List<OnDisconnectWrite>> _onDisconnect = [];

    private DataNode? _root;
    private DataNode? _keptRoot;

    public DatabaseServer(ServiceCore core, Store store, DataRules rules, Action<string> log)
    {
        (_store, _rules) = (store, rules);
        core.Handle<WriteNode>(Write);
        core.Handle<ReadNode, NodeValue>((visitor, request) => ValueAt(Readable(visitor, request.Path)));
        core.Handle<WatchNode, NodeValue>(Watch);
        core.Handle<UnwatchNode>((visitor, request) => _subscriptions.Remove(visitor, DataPath.Split(request.Path)));
        core.Handle<SetOnDisconnect>(SetOnDisconnect);
        core.Handle<CancelOnDisconnect>(CancelOnDisconnect);
        core.OnLeave(Leave);
        core.Relay.RoomClosed += RemoveBotList;
        Load(log);
    }

    /// <summary>May correct a value that a client writes, before it is stored.</summary>
    public Func<string[], DataNode?, DataNode?> Correct { get; set; } = (_, value) => value;

    public DataNode? Find(params ReadOnlySpan<string> path) => _root?.Find(path);

    /// <summary>Writes for the server itself, without the rules that clients have to follow.</summary>
    public void Set(object? value, params ReadOnlySpan<string> path) => Set(path, DataNode.FromValue(value));

    public void Set(ReadOnlySpan<string> path, DataNode? value)
    {
        var before = _root?.Find(path);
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
            if (_rules.MayWrite(account, write.Path, _root, write.Value))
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

    private void Load(Action<string> log)
    {
        LoadRows("nodes", (path, value) => _root = DataNode.With(_root, path, value));
        LoadRows("farewells", (path, value) => Set(path, value));
        _store.Write("DELETE FROM farewells");

        void LoadRows(string table, Action<string[], DataNode?> use)
        {
            foreach (var row in _store.ReadRows($"SELECT path, value FROM {table}"))
            {
                try
                {
                    use(DataPath.Split(row[0]!), row[1] is { } json ? DataNode.FromJson(json) : null);
                }
                catch (FormatException fault)
                {
                    log($"The row '{row[0]}' of the store's table '{table}' is damaged and was skipped: {fault.Message}");
                }
            }
        }
    }

    private void Save(string player)
    {
        var path = DataPath.Join("Players", player);
        if (Find("Players", player) is { } node)
            _store.Write("INSERT OR REPLACE INTO nodes VALUES (@1, @2)", path, node.ToJson());
        else
            _store.Write("DELETE FROM nodes WHERE path = @1", path);
    }

    private NodeValue ValueAt(string[] path) => new(DataPath.Join(path), Find(path)?.ToValue());

    private (string[] Path, DataNode? Value) Writable(Visitor visitor, string pathText, object? plainValue)
    {
        var (path, value) = (DataPath.Split(pathText), DataNode.FromValue(plainValue));
        return _rules.MayWrite(visitor.RequireAccount(), path, _root, value)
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
