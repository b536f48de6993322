namespace Thornmaw.Engine;

/// <summary>
/// Content by its path: "Icons/Sword" is the file of that name in the content folder, whatever its extension. Everything
/// is loaded once and shared.
/// </summary>
public static class Resources
{
    private static readonly TextCache<AudioClip> Sounds = new(static (path, text) => SampleCache.Get(path, text, SoundFile.Read));
    private static readonly TextCache<AudioClip> Songs = new(static (path, text) => SampleCache.Get(path, text, SongFile.Read));
    private static readonly Dictionary<string, Func<string, EngineObject>> Readers = new()
    {
        [".xml"] = ObjectReader.ReadAsset,
        [".svg"] = Sprite.Read,
        [".png"] = Sprite.Read,
        [".jpg"] = Sprite.Read,
        [".body"] = static path => Bodies.Load(Path.GetFileNameWithoutExtension(path)),
        [".animator"] = AnimatorController.ReadFile,
        [".sound"] = static path => new AudioClip(Sounds.Get(path)),
        [".song"] = static path => new AudioClip(Songs.Get(path)),
    };
    private static readonly Dictionary<string, EngineObject> Cache = [];

    /// <summary>All that has been loaded and not been unloaded.</summary>
    public static IReadOnlyCollection<EngineObject> Loaded => Cache.Values;

    /// <summary>Registers a reader for a kind of file, such as ".svg". It gets the full path and throws on faults.</summary>
    public static void Register(string extension, Func<string, EngineObject> read) => Readers[extension] = read;

    /// <summary>
    /// The asset, the template, or the first such component on the template; nothing when there is none. A faulty file
    /// throws.
    /// </summary>
    public static T? Load<T>(string path) where T : class => Load(typeof(T), path) as T;

    public static EngineObject? Load(Type type, string path)
    {
        foreach (var extension in Readers.Keys.ToArray())
            if (FileOf(path, extension) is { } file && As(type, Read(file)) is { } found)
                return found;
        return null;
    }

    /// <summary>Loads in one of the next frames; resolves with nothing when there is no such asset.</summary>
    public static Promise<T?> LoadAsync<T>(string path) where T : class => GameLoop.Later(() => Load<T>(path));

    /// <summary>Everything of a type in a folder and below, ordered by path.</summary>
    /// <param name="onFault">Is told of each faulty file, which is then left out. Without it such a file throws.</param>
    public static List<T> LoadAll<T>(string folder = "", Action<Exception>? onFault = null) where T : class
    {
        var root = Path.Combine(Content.Folder, folder);
        if (!IsInside(root) || !Directory.Exists(root))
            return [];
        return [.. Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories)
            .Where(CanRead)
            .Order(StringComparer.Ordinal)
            .Select(TryLoad)
            .OfType<T>()];

        T? TryLoad(string file)
        {
            try
            {
                return LoadFile<T>(file);
            }
            catch (Exception fault) when (onFault is not null)
            {
                onFault(fault);
                return null;
            }
        }
    }

    /// <summary>The path that loads an asset, or the template of a component; nothing for what came from no file.</summary>
    public static string? PathOf(EngineObject asset)
    {
        var whole = (asset as Component)?.SceneObject ?? asset;
        return Cache.FirstOrDefault(entry => entry.Value == whole).Key is { } file
            ? Path.ChangeExtension(Path.GetRelativePath(Content.Folder, file), null).Replace('\\', '/')
            : null;
    }

    /// <summary>Forgets and destroys an asset; the next load reads its file again.</summary>
    public static void Unload(EngineObject asset)
    {
        foreach (var (key, loaded) in Cache)
            if (loaded == asset)
                Cache.Remove(key);
        asset.Destroy();
    }

    /// <summary>Forgets all assets that nobody refers to any more. Takes a moment: the memory is searched for references.</summary>
    public static void UnloadUnused()
    {
        var weak = Release();
        GC.Collect();
        foreach (var (key, reference) in weak)
            if (reference.TryGetTarget(out var used))
                Cache[key] = used;
    }

    /// <summary>Whether files of this kind are assets.</summary>
    internal static bool CanRead(string file) => Readers.ContainsKey(Path.GetExtension(file));

    internal static T? LoadFile<T>(string file) where T : class => As(typeof(T), Read(file)) as T;

    /// <summary>Registers an asset before it is complete, so that files may refer to each other.</summary>
    internal static void Announce(string file, EngineObject asset) => Cache[file] = asset;

    internal static void Reset() => Cache.Clear();

    // A method of its own, or a leftover reference in a register would keep the last asset alive.
    private static List<(string, WeakReference<EngineObject>)> Release()
    {
        List<(string, WeakReference<EngineObject>)> weak =
            [.. Cache.Select(entry => (entry.Key, new WeakReference<EngineObject>(entry.Value)))];
        Cache.Clear();
        return weak;
    }

    private static EngineObject Read(string file)
    {
        if (Cache.TryGetValue(file, out var known) && known.IsAlive())
            return known;
        try
        {
            var read = Readers[Path.GetExtension(file)](file);
            if (read.Name == "")
                read.Name = Path.GetFileNameWithoutExtension(file);
            return Cache[file] = read;
        }
        catch (Exception fault)
        {
            Cache.Remove(file);
            // Files that refer to this one pass a ContentException on unchanged, and don't report the fault as their own.
            if (fault is FormatException or InvalidDataException)
                throw new ContentException([$"{Path.GetRelativePath(Content.Folder, file).Replace('\\', '/')}: {fault.Message}"]);
            throw;
        }
    }

    private static string? FileOf(string path, string extension)
    {
        var file = Path.GetFullPath(Path.Combine(Content.Folder, path + extension));
        return path != "" && IsInside(file) && File.Exists(file) ? file : null;
    }

    // Some paths come from servers: they must not reach other files of the player.
    private static bool IsInside(string file) =>
        (Path.GetFullPath(file) + Path.DirectorySeparatorChar).StartsWith(
            Content.Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal);

    private static EngineObject? As(Type type, EngineObject asset) =>
        type.IsInstanceOfType(asset) ? asset : (asset as SceneObject)?.GetComponent(type);
}
