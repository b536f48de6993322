namespace Thornmaw.Services;

/// <summary>The realtime database as a client sees it: nodes by path, with listeners that follow their changes.</summary>
public sealed class DatabaseClient
{
    private readonly ServiceClient _client;
    private readonly List<Watch> _watches = [];
    private readonly List<SetOnDisconnect> _onDisconnect = [];
    private DataNode? _root;
    private bool _needsRenewing;

    internal DatabaseClient(ServiceClient client)
    {
        _client = client;
        client.Listen<NodeValue>(Apply);
    }

    public DatabaseReference Root => new(this, []);

    internal void Read(string[] path, Action<DataSnapshot> answered, Action<ServiceError>? failed) =>
        _client.Request<NodeValue>(new ReadNode(DataPath.Join(path)), node => answered(new(path, DataNode.FromValue(node.Value))), failed);

    internal void Write(string[] path, DataNode? value, Action? done, Action<ServiceError>? failed, bool isCertain = true)
    {
        _client.Request(new WriteNode(DataPath.Join(path), value?.ToValue()), done, error =>
        {
            // Listeners were told of the new value before the server refused it, so now they are told of the server's value.
            if (IsWatched(path))
                Read(path, snapshot => Apply(path, snapshot.Node), null);
            failed?.Invoke(error);
        });
        if (isCertain && _client.IsConnected && IsWatched(path))
            _client.Later(() => Apply(path, value));
    }

    internal void SetOnDisconnect(string[] path, DataNode? value)
    {
        var request = new SetOnDisconnect(DataPath.Join(path), value?.ToValue());
        _onDisconnect.RemoveAll(other => other.Path == request.Path);
        _onDisconnect.Add(request);
        Register(request);
    }

    internal void CancelOnDisconnect(string[] path)
    {
        var request = new CancelOnDisconnect(DataPath.Join(path));
        _onDisconnect.RemoveAll(other => other.Path == request.Path);
        _client.Request(request);
    }

    internal void Add(Watch watch)
    {
        var isKnown = _watches.Exists(other => other.IsAt(watch.Path) && other.IsFetched);
        _watches.Add(watch);
        // The first listener of a node fetches it; later ones get what is known.
        watch.IsFetched = isKnown;
        if (isKnown)
            _client.Later(() => Tell(watch, _root?.Find(watch.Path), _root?.Find(watch.Path)));
        else
            Fetch(watch.Path);
    }

    internal void Remove(string[] path, DataEvent kind, Action<DataSnapshot> listener)
    {
        var index = _watches.FindIndex(watch => watch.Kind == kind && watch.Listener == listener && watch.IsAt(path));
        if (index < 0)
            return;
        _watches[index].IsRemoved = true;
        _watches.RemoveAt(index);
        if (!_watches.Exists(other => other.IsAt(path)))
            _client.Request(new UnwatchNode(DataPath.Join(path)));
    }

    /// <summary>The server has forgotten this client's listeners and on-disconnect writes.</summary>
    internal void LineEnded() => _needsRenewing = true;

    /// <summary>Registers listeners and on-disconnect writes again. Listeners hear only of what changed meanwhile.</summary>
    internal void Renew()
    {
        if (!_needsRenewing)
            return;
        _needsRenewing = false;
        foreach (var request in _onDisconnect)
            Register(request);
        foreach (var watch in _watches.DistinctBy(watch => DataPath.Join(watch.Path)))
            Fetch(watch.Path);
    }

    private void Register(SetOnDisconnect request) => _client.Request(request, failed: error =>
    {
        if (error.Code == ServiceError.InvalidRequest)
            _onDisconnect.Remove(request);
    });

    private void Fetch(string[] path) => _client.Request<NodeValue>(new WatchNode(DataPath.Join(path)), node =>
    {
        foreach (var watch in _watches)
            watch.IsFetched |= watch.IsAt(path);
        Apply(node);
    });

    private void Apply(NodeValue node) => Apply(DataPath.Split(node.Path), DataNode.FromValue(node.Value));

    private void Apply(string[] path, DataNode? value)
    {
        var before = _root;
        _root = DataNode.With(_root, path, value);
        foreach (var watch in _watches.FindAll(watch => watch.Hears(path)))
            Tell(watch, before?.Find(watch.Path), _root?.Find(watch.Path));
    }

    private static void Tell(Watch watch, DataNode? before, DataNode? now)
    {
        if (watch.IsRemoved)
            return;
        var isFirst = !watch.WasTold;
        watch.WasTold = true;
        if (isFirst)
            before = null;
        if (watch.Kind == DataEvent.Value)
        {
            if (isFirst || !DataNode.AreEqual(before, now))
                watch.Listener(new(watch.Path, now));
            return;
        }
        var (old, current) = (before?.Children ?? DataNode.NoChildren, now?.Children ?? DataNode.NoChildren);
        foreach (var (key, child) in watch.Kind == DataEvent.ChildRemoved ? old : current)
        {
            var other = (watch.Kind == DataEvent.ChildRemoved ? current : old).GetValueOrDefault(key);
            var happened = watch.Kind == DataEvent.ChildChanged ? other is not null && !DataNode.AreEqual(other, child) : other is null;
            if (happened)
                watch.Listener(new([.. watch.Path, key], child));
        }
    }

    private bool IsWatched(string[] path) => _watches.Exists(watch => watch.Hears(path));

    internal sealed record Watch(string[] Path, DataEvent Kind, Action<DataSnapshot> Listener)
    {
        /// <summary>The whole node has arrived. Before that, a change of one part would look like the whole value.</summary>
        public bool IsFetched { get; set; }

        public bool WasTold { get; set; }
        public bool IsRemoved { get; set; }

        public bool IsAt(string[] path) => Path.AsSpan().SequenceEqual(path);

        public bool Hears(string[] changed) => IsFetched && DataPath.Overlap(Path, changed);
    }
}

internal enum DataEvent
{
    Value,
    ChildAdded,
    ChildChanged,
    ChildRemoved,
}
