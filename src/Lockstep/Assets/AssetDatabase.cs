namespace Thornmaw.Lockstep;

/// <summary>
/// All content of the simulation, by number and by GUID. Numbers follow the order of the GUIDs, so machines with the
/// same content agree on them whatever the order in which files were read.
/// </summary>
public sealed class AssetDatabase
{
    [ThreadStatic] private static AssetDatabase? _ofThisThread;
    private static AssetDatabase _shared = new([]);

    /// <summary>How many threads use a database of their own. With none, look-ups skip the slow thread-static field.</summary>
    private static int _openScopes;

    private readonly AssetObject?[] _byId;
    private readonly Dictionary<string, AssetObject> _byGuid = new(StringComparer.Ordinal);
    private readonly Dictionary<(Type Kind, string Name), int> _idsByName = [];
    private readonly Lazy<bool> _loading;

    public AssetDatabase(IEnumerable<AssetObject> assets)
    {
        var sorted = assets.ToArray();
        Array.Sort(sorted, (a, b) => string.CompareOrdinal(a.Guid, b.Guid));
        _byId = new AssetObject?[sorted.Length + 1];
        for (var i = 0; i < sorted.Length; i++)
        {
            var asset = sorted[i];
            if (asset.Guid.Length == 0)
                throw new ArgumentException($"{asset} has no GUID.");
            if (!_byGuid.TryAdd(asset.Guid, asset))
                throw new ArgumentException($"{asset} and {_byGuid[asset.Guid]} share the GUID {asset.Guid}.");
            asset.Id = i + 1;
            _byId[i + 1] = asset;
            _idsByName[(asset.GetType(), asset.Name)] = asset.Id;
        }
        _loading = new(FinishAssets);
    }

    private AssetDatabase(AssetDatabase basis, IEnumerable<AssetObject> changed)
    {
        (_byId, _idsByName, _loading) = ([.. basis._byId], basis._idsByName, basis._loading);
        _byGuid = new(basis._byGuid, StringComparer.Ordinal);
        foreach (var asset in changed)
        {
            asset.Id = _byGuid[asset.Guid].Id;
            _byId[asset.Id] = _byGuid[asset.Guid] = asset;
        }
    }

    /// <summary>
    /// The content of this run. References inside frames are mere numbers and are looked up here; it is set before the
    /// first match and changes only between matches.
    /// </summary>
    public static AssetDatabase Current => _openScopes == 0 ? _shared : _ofThisThread ?? _shared;

    /// <summary>Makes this the database in which references are looked up, then lets its assets finish loading.</summary>
    public static void Use(AssetDatabase database)
    {
        _shared = database;
        database.FinishAssets();
    }

    /// <summary>Makes the database the current one for this thread alone, so that a server can play a match beside a client's.</summary>
    public static ThreadScope UseOnThisThread(AssetDatabase database)
    {
        var scope = new ThreadScope(_ofThisThread);
        Interlocked.Increment(ref _openScopes);
        _ofThisThread = database;
        _ = database._loading.Value;
        return scope;
    }

    /// <summary>Replaces current assets with changed copies that have the same GUIDs. Never while a match runs.</summary>
    public static void Replace(IEnumerable<AssetObject> changed) => _shared = _shared.With(changed);

    /// <summary>A database with these copies in place of the assets with the same GUIDs. It shares all others.</summary>
    public AssetDatabase With(IEnumerable<AssetObject> changed) => new(this, changed);

    /// <summary>Every asset, in the order of the numbers.</summary>
    public IEnumerable<AssetObject> All => _byId.Skip(1)!;

    /// <summary>The asset of that number; null for 0, for a number outside the table and for one of another class.</summary>
    public T? Get<T>(int id) where T : AssetObject => (uint)id < (uint)_byId.Length ? _byId[id] as T : null;

    /// <summary>The asset of exactly that class and name; null when there is none.</summary>
    public T? FindByName<T>(string name) where T : AssetObject => Get<T>(_idsByName.GetValueOrDefault((typeof(T), name)));

    /// <summary>The asset of that GUID, or null. Logs nothing, because GUIDs from outside may well be unknown.</summary>
    public AssetObject? FindOrNull(string? guid) => guid == null ? null : _byGuid.GetValueOrDefault(guid);

    /// <summary>The asset of that GUID; null when there is none, which is an error in the content and is logged as one.</summary>
    public T? Find<T>(string? guid) where T : AssetObject
    {
        if (string.IsNullOrEmpty(guid))
            return null;
        if (_byGuid.TryGetValue(guid, out var asset) && asset is T found)
            return found;
        SimulationLog.Error($"No {typeof(T).Name} has the GUID {guid}.");
        return null;
    }

    private bool FinishAssets()
    {
        foreach (var asset in All)
            asset.Loaded();
        return true;
    }

    /// <summary>Ends <see cref="UseOnThisThread"/> when it is disposed.</summary>
    public readonly struct ThreadScope(AssetDatabase? outer) : IDisposable
    {
        public void Dispose()
        {
            _ofThisThread = outer;
            Interlocked.Decrement(ref _openScopes);
        }
    }
}
