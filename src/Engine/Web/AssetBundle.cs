namespace Thornmaw.Engine;

/// <summary>A set of data files that came over the web. It holds pictures, sounds, templates and data, never code.</summary>
public sealed class AssetBundle : EngineObject
{
    private readonly SortedDictionary<string, List<string>> _files = new(StringComparer.Ordinal);

    internal AssetBundle(string name, string folder)
    {
        Name = name;
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            if (!_files.TryGetValue(path, out var alike))
                _files[path] = alike = [];
            alike.Add(file);
        }
    }

    /// <summary>Paths of all assets, without extensions.</summary>
    public IReadOnlyCollection<string> Paths => _files.Keys;

    public bool Contains(string path) => _files.ContainsKey(path);

    /// <summary>Nothing when the bundle has no such asset, or one of another type.</summary>
    public T? Load<T>(string path) where T : class =>
        _files.GetValueOrDefault(path, []).Select(Resources.LoadFile<T>).FirstOrDefault(found => found is not null);

    public List<T> LoadAll<T>() where T : class =>
        [.. _files.Values.SelectMany(files => files).Select(Resources.LoadFile<T>).OfType<T>()];

    /// <inheritdoc cref="Load{T}"/>
    public Promise<T?> LoadAsync<T>(string path) where T : class => GameLoop.Later(() => Load<T>(path));

    public Promise<List<T>> LoadAllAsync<T>() where T : class => GameLoop.Later(LoadAll<T>);
}
