namespace Thornmaw.Services;

/// <summary>The realtime database: a tree that clients write and watch. What concerns a player lasts, the rest goes with the server.</summary>
internal sealed class DatabaseServer
{
    private readonly Store _store;
    private readonly List<Subscription> _subscriptions = [];
    private readonly List<Farewell> _farewells = [];
    private DataNode? _root;
    private DataNode? _keptRoot;

    public DatabaseServer(ServiceCore core, Store store)
    {
        _store = store;
        core.Handle("db.write", Write);
        core.Handle("db.read", Read);
        core.Handle("db.watch", Watch);
        core.Handle("db.unwatch", Unwatch);
        core.Handle("db.farewell", SetFarewell);
        core.Handle("db.forgetFarewell", ForgetFarewell);
        core.OnLeave(Leave);
        Load();
    }

    public DataNode? Root => _root;

    public DataNode? Find(params ReadOnlySpan<string> path) => _root?.Find(path);

    /// <summary>The server's own writes ask no rules.</summary>
    public void Set(object? value, params ReadOnlySpan<string> path) => Set(path, DataNode.FromValue(value));

    public void Set(ReadOnlySpan<string> path, DataNode? value)
    {
        var before = _root?.Find(path);
        if (DataNode.AreEqual(before, value))
            return;
        _root = DataNode.With(_root, path, value);
        if (path is ["Players", _, ..])
            Save(path[1]);
        Tell(path);
    }

    /// <summary>The request at hand was kept.</summary>
    public void Keep() => _keptRoot = _root;

    /// <summary>The request at hand was refused: the tree is again as before it.</summary>
    public void Forget() => _root = _keptRoot;

    private object? Write(Visitor visitor, object? body)
    {
        var (path, value) = PathAndValue(body);
        if (!DataRules.MayWrite(visitor.RequireAccount(), path, _root, value))
            throw new RefusedException(ServiceError.InvalidRequest, $"'{DataPath.Join(path)}' may not be written with this value.");
        Set(path, value);
        return null;
    }

    private object? Read(Visitor visitor, object? body) => _root?.Find(Readable(visitor, body))?.ToValue();

    private object? Watch(Visitor visitor, object? body)
    {
        var path = Readable(visitor, body);
        _subscriptions.Add(new(visitor, path));
        Tell(visitor, path);
        return null;
    }

    private object? Unwatch(Visitor visitor, object? body)
    {
        var path = PathOf(body);
        var index = _subscriptions.FindIndex(one => one.Visitor == visitor && one.Path.AsSpan().SequenceEqual(path));
        if (index >= 0)
            _subscriptions.RemoveAt(index);
        return null;
    }

    private object? SetFarewell(Visitor visitor, object? body)
    {
        var (path, value) = PathAndValue(body);
        if (!DataRules.MayWrite(visitor.RequireAccount(), path, _root, value))
            throw new RefusedException(ServiceError.InvalidRequest, $"'{DataPath.Join(path)}' may not be written with this value.");
        _farewells.RemoveAll(one => one.Visitor == visitor && one.Path.AsSpan().SequenceEqual(path));
        _farewells.Add(new(visitor, path, value));
        // After a crash nobody is left to take leave, so what lasts remembers it.
        if (path[0] == "Players")
            _store.Write("INSERT OR REPLACE INTO farewells VALUES (@1, @2)", DataPath.Join(path), value?.ToJson());
        return null;
    }

    private object? ForgetFarewell(Visitor visitor, object? body)
    {
        var path = PathOf(body);
        _farewells.RemoveAll(one => one.Visitor == visitor && one.Path.AsSpan().SequenceEqual(path));
        if (path is ["Players", ..])
            _store.Write("DELETE FROM farewells WHERE path = @1", DataPath.Join(path));
        return null;
    }

    private void Leave(Visitor visitor)
    {
        _subscriptions.RemoveAll(one => one.Visitor == visitor);
        foreach (var farewell in _farewells.FindAll(one => one.Visitor == visitor))
        {
            if (visitor.AccountId is { } account && DataRules.MayWrite(account, farewell.Path, _root, farewell.Value))
                Set(farewell.Path, farewell.Value);
            if (farewell.Path[0] == "Players")
                _store.Write("DELETE FROM farewells WHERE path = @1", DataPath.Join(farewell.Path));
        }
        _farewells.RemoveAll(one => one.Visitor == visitor);
    }

    private void Load()
    {
        foreach (var row in _store.ReadRows("SELECT path, value FROM nodes"))
            _root = DataNode.With(_root, DataPath.Split(row[0]!), DataNode.FromJson(row[1]!));
        foreach (var row in _store.ReadRows("SELECT path, value FROM farewells"))
            Set(DataPath.Split(row[0]!), row[1] is { } value ? DataNode.FromJson(value) : null);
        _store.Write("DELETE FROM farewells");
        Keep();
    }

    private void Save(string player)
    {
        var path = DataPath.Join("Players", player);
        if (Find("Players", player) is { } node)
            _store.Write("INSERT OR REPLACE INTO nodes VALUES (@1, @2)", path, node.ToJson());
        else
            _store.Write("DELETE FROM nodes WHERE path = @1", path);
    }

    private void Tell(ReadOnlySpan<string> changed)
    {
        foreach (var one in _subscriptions)
        {
            var shared = Math.Min(one.Path.Length, changed.Length);
            if (!one.Path.AsSpan(0, shared).SequenceEqual(changed[..shared]))
                continue;
            Tell(one.Visitor, one.Path.Length > changed.Length ? one.Path : changed);
        }
    }

    private void Tell(Visitor visitor, ReadOnlySpan<string> path) =>
        visitor.Send("db.value", new List<object?> { DataPath.Join(path.ToArray()), _root?.Find(path)?.ToValue() });

    private static string[] Readable(Visitor visitor, object? body)
    {
        var path = PathOf(body);
        return DataRules.MayRead(visitor.RequireAccount(), path)
            ? path
            : throw new RefusedException(ServiceError.InvalidRequest, $"'{DataPath.Join(path)}' may not be read.");
    }

    private static string[] PathOf(object? body) => body is string path ? DataPath.Split(path) : throw new FormatException("A path is missing.");

    private static (string[] Path, DataNode? Value) PathAndValue(object? body) =>
        body is List<object?> { Count: 2 } pair && PathOf(pair[0]) is { Length: > 0 } path
            ? (path, DataNode.FromValue(pair[1]))
            : throw new FormatException("A path and a value are missing.");

    private sealed record Subscription(Visitor Visitor, string[] Path);

    private sealed record Farewell(Visitor Visitor, string[] Path, DataNode? Value);
}
