namespace Thornmaw.Services;

/// <summary>The realtime database as a client sees it: nodes by path, with listeners that follow their changes.</summary>
public sealed class DatabaseClient
{
    private readonly ServiceClient _client;
    private readonly List<Watch> _watches = [];
    private DataNode? _root;

    internal DatabaseClient(ServiceClient client)
    {
        _client = client;
        client.Listen("db.value", Change);
    }

    public DatabaseReference Root => new(this, []);

    internal void Read(string[] path, Action<DataSnapshot> answered, Action<ServiceError>? failed) =>
        _client.Request("db.read", DataPath.Join(path), value => answered(new(path, DataNode.FromValue(value))), failed);

    internal void Write(string[] path, DataNode? value, Action? done, Action<ServiceError>? failed)
    {
        _client.Request("db.write", new List<object?> { DataPath.Join(path), value?.ToValue() }, _ => done?.Invoke(), error =>
        {
            // What was shown before the server had its say is taken back.
            if (IsWatched(path))
                Read(path, snapshot => Apply(path, snapshot.Node), null);
            failed?.Invoke(error);
        });
        if (IsWatched(path))
            _client.Later(() => Apply(path, value));
    }

    internal void SetFarewell(string[] path, DataNode? value) => _client.Request("db.farewell", new List<object?> { DataPath.Join(path), value?.ToValue() });

    internal void ForgetFarewell(string[] path) => _client.Request("db.forgetFarewell", DataPath.Join(path));

    internal void Add(Watch watch)
    {
        var isKnown = _watches.Exists(other => other.Path.AsSpan().SequenceEqual(watch.Path) && other.HasValue);
        _watches.Add(watch);
        // The first listener of a node fetches it; later ones get what is known.
        if (isKnown)
            _client.Later(() => Tell(watch, null, _root?.Find(watch.Path)));
        else
            _client.Request("db.watch", DataPath.Join(watch.Path));
    }

    internal void Remove(string[] path, DataEvent kind, Action<DataSnapshot> listener)
    {
        var index = _watches.FindIndex(watch => watch.Kind == kind && watch.Listener == listener && watch.Path.AsSpan().SequenceEqual(path));
        if (index < 0)
            return;
        _watches[index].IsRemoved = true;
        _watches.RemoveAt(index);
        if (!_watches.Exists(other => other.Path.AsSpan().SequenceEqual(path)))
            _client.Request("db.unwatch", DataPath.Join(path));
    }

    private void Change(object? body)
    {
        if (body is List<object?> { Count: 2 } pair && pair[0] is string path)
            Apply(DataPath.Split(path), DataNode.FromValue(pair[1]));
    }

    private void Apply(string[] path, DataNode? value)
    {
        var before = _root;
        _root = DataNode.With(_root, path, value);
        foreach (var watch in _watches.ToArray())
        {
            var shared = Math.Min(watch.Path.Length, path.Length);
            if (watch.Path.AsSpan(0, shared).SequenceEqual(path.AsSpan(0, shared)))
                Tell(watch, before?.Find(watch.Path), _root?.Find(watch.Path));
        }
    }

    private static void Tell(Watch watch, DataNode? before, DataNode? now)
    {
        if (watch.IsRemoved)
            return;
        var isFirst = !watch.HasValue;
        watch.HasValue = true;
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

    private bool IsWatched(string[] path) => _watches.Exists(watch =>
    {
        var shared = Math.Min(watch.Path.Length, path.Length);
        return watch.HasValue && watch.Path.AsSpan(0, shared).SequenceEqual(path.AsSpan(0, shared));
    });

    internal sealed record Watch(string[] Path, DataEvent Kind, Action<DataSnapshot> Listener)
    {
        public bool HasValue { get; set; }
        public bool IsRemoved { get; set; }
    }
}

internal enum DataEvent
{
    Value,
    ChildAdded,
    ChildChanged,
    ChildRemoved,
}
