namespace Thornmaw.Services;

/// <summary>What stood at a place of the realtime database at one moment.</summary>
public sealed class DataSnapshot
{
    private readonly string[] _path;

    internal DataSnapshot(string[] path, DataNode? node) => (_path, Node) = (path, node);

    internal DataNode? Node { get; }

    public string Key => _path.Length == 0 ? "" : _path[^1];
    public bool Exists => Node is not null;

    /// <summary>Bool, long, double, text, a list or a map. Keys 0, 1, 2... are read as a list.</summary>
    public object? Value => Node?.ToValue();

    public int ChildrenCount => Node?.Children.Count ?? 0;

    public IEnumerable<DataSnapshot> Children => Node?.Children.Select(pair => new DataSnapshot([.. _path, pair.Key], pair.Value)) ?? [];

    public DataSnapshot Child(string path)
    {
        var keys = DataPath.Split(path);
        return new([.. _path, .. keys], Node?.Find(keys));
    }

    public string GetRawJsonValue() => Node?.ToJson() ?? "null";
}
