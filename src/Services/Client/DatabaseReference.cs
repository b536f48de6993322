namespace Thornmaw.Services;

/// <summary>A place in the realtime database, whether something stands there or not.</summary>
public sealed class DatabaseReference
{
    private readonly DatabaseClient _database;
    private readonly string[] _path;

    internal DatabaseReference(DatabaseClient database, string[] path) => (_database, _path) = (database, path);

    public string Key => _path.Length == 0 ? "" : _path[^1];
    public string Path => DataPath.Join(_path);

    /// <summary>The node's value, at once when it is known and after every change.</summary>
    public event Action<DataSnapshot> ValueChanged
    {
        add => Add(DataEvent.Value, value);
        remove => _database.Remove(_path, DataEvent.Value, value);
    }

    public event Action<DataSnapshot> ChildAdded
    {
        add => Add(DataEvent.ChildAdded, value);
        remove => _database.Remove(_path, DataEvent.ChildAdded, value);
    }

    public event Action<DataSnapshot> ChildChanged
    {
        add => Add(DataEvent.ChildChanged, value);
        remove => _database.Remove(_path, DataEvent.ChildChanged, value);
    }

    public event Action<DataSnapshot> ChildRemoved
    {
        add => Add(DataEvent.ChildRemoved, value);
        remove => _database.Remove(_path, DataEvent.ChildRemoved, value);
    }

    public DatabaseReference Child(string path) => new(_database, [.. _path, .. DataPath.Split(path)]);

    /// <summary>A new child whose key sorts after all earlier ones.</summary>
    public DatabaseReference Push() => new(_database, [.. _path, DataPath.NewKey()]);

    /// <summary>A bool, whole number, fraction, text, list or map; null removes the node.</summary>
    public void SetValue(object? value, Action? done = null, Action<ServiceError>? failed = null) =>
        _database.Write(_path, DataNode.FromValue(value), done, failed);

    public void SetRawJson(string json, Action? done = null, Action<ServiceError>? failed = null) =>
        _database.Write(_path, DataNode.FromJson(json), done, failed);

    /// <summary>Writes a value that the server may correct. Listeners hear only of the corrected value.</summary>
    public void ProposeRawJson(string json) => _database.Write(_path, DataNode.FromJson(json), null, null, isCertain: false);

    public void RemoveValue(Action? done = null, Action<ServiceError>? failed = null) => _database.Write(_path, null, done, failed);

    /// <summary>Reads the value once.</summary>
    public void GetValue(Action<DataSnapshot> answered, Action<ServiceError>? failed = null) => _database.Read(_path, answered, failed);

    /// <summary>Has the server write this value when the client disconnects, for whatever reason.</summary>
    public void SetOnDisconnect(object? value) => _database.SetOnDisconnect(_path, DataNode.FromValue(value));

    public void RemoveOnDisconnect() => _database.SetOnDisconnect(_path, null);

    public void CancelOnDisconnect() => _database.CancelOnDisconnect(_path);

    private void Add(DataEvent kind, Action<DataSnapshot> listener) => _database.Add(new(_path, kind, listener));
}
