namespace Thornmaw.Services;

/// <summary>Who watches which node, as a tree of the paths: a write meets only the watchers that it concerns.</summary>
internal sealed class Subscriptions
{
    private readonly Branch _root = new();
    private readonly Dictionary<Visitor, (HashSet<string> Paths, int Keys)> _watched = [];

    /// <summary>Watching a path twice is watching it once.</summary>
    public void Add(Visitor visitor, string[] path)
    {
        var (paths, keys) = _watched.TryGetValue(visitor, out var watched) ? watched : ([], 0);
        var text = DataPath.Join(path);
        if (paths.Contains(text))
            return;
        if (text.Length > Limits.NameLength * 2 || keys + path.Length > Limits.WatchedKeys)
            throw new RefusedException(ServiceError.TooManyRequests, "No more can be watched on one line.");
        paths.Add(text);
        _watched[visitor] = (paths, keys + path.Length);
        var branch = _root;
        foreach (var key in path)
            branch = branch.Children.TryGetValue(key, out var child) ? child : branch.Children[key] = new();
        branch.Watchers.Add(visitor);
    }

    public void Remove(Visitor visitor, string[] path)
    {
        if (!_watched.TryGetValue(visitor, out var watched) || !watched.Paths.Remove(DataPath.Join(path)))
            return;
        _watched[visitor] = watched with { Keys = watched.Keys - path.Length };
        Remove(_root, visitor, path);
    }

    public void RemoveAll(Visitor visitor)
    {
        if (!_watched.Remove(visitor, out var watched))
            return;
        foreach (var path in watched.Paths)
            Remove(_root, visitor, DataPath.Split(path));
    }

    /// <summary>Tells each watcher of a write once, however many of its paths lie above or below it.</summary>
    public void Tell(string[] path, DataNode? before, DataNode? now)
    {
        var told = new HashSet<Visitor>();
        var branch = _root;
        foreach (var key in path)
        {
            told.UnionWith(branch.Watchers);
            if (!branch.Children.TryGetValue(key, out branch))
                break;
        }
        Send(told, path, now);
        if (branch is not null)
            TellBelow(branch, path, before, now, told);
    }

    private static void TellBelow(Branch branch, string[] path, DataNode? before, DataNode? now, HashSet<Visitor> told)
    {
        if (DataNode.AreEqual(before, now))
            return;
        var untold = branch.Watchers.Where(told.Add).ToList();
        Send(untold, path, now);
        foreach (var (key, child) in branch.Children)
            TellBelow(child, [.. path, key], before?.Find([key]), now?.Find([key]), told);
        told.ExceptWith(untold);
    }

    private static void Send(IEnumerable<Visitor> watchers, string[] path, DataNode? value)
    {
        byte[]? message = null;
        foreach (var watcher in watchers)
            watcher.Send(message ??= Envelope.Of(0, new NodeValue(DataPath.Join(path), value?.ToValue())).ToBytes());
    }

    private static void Remove(Branch branch, Visitor visitor, ReadOnlySpan<string> path)
    {
        if (path.IsEmpty)
        {
            branch.Watchers.Remove(visitor);
            return;
        }
        var child = branch.Children[path[0]];
        Remove(child, visitor, path[1..]);
        if (child is { Watchers.Count: 0, Children.Count: 0 })
            branch.Children.Remove(path[0]);
    }

    private sealed class Branch
    {
        public HashSet<Visitor> Watchers { get; } = [];
        public Dictionary<string, Branch> Children { get; } = [];
    }
}
