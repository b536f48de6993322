using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

/// <summary>Reads the match content from its folder, and applies the changes that the server's catalogues make.</summary>
public static class MatchContent
{
    /// <summary>Changed copies that wait for the running match to end.</summary>
    private static readonly Dictionary<string, AssetObject> Waiting = [];

    public static string Folder => Engine.Content.PathOf("match");

    /// <summary>The texts of all files, for code that checks or changes them.</summary>
    public static List<ContentFile> ReadFiles(string folder) =>
    [
        .. Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories)
            .Select(path => new ContentFile(Path.GetRelativePath(Engine.Content.Folder, path), File.ReadAllText(path))),
    ];

    /// <summary>Reads the content and makes matches play with it.</summary>
    /// <exception cref="MatchContentException">Something in the files is wrong; the message names file and field.</exception>
    public static void Load()
    {
        Waiting.Clear();
        AssetDatabase.Use(ContentLoader.Load(ReadFiles(Folder)));
    }

    /// <summary>Reads the content if necessary, and applies changes that have waited for the last match to end.</summary>
    public static void Prepare()
    {
        if (!AssetDatabase.Current.All.Any())
            Load();
        if (Waiting.Count == 0 || LockstepGame.Running)
            return;
        AssetDatabase.Replace(Waiting.Values);
        // All finish loading again: a building may have another size now, and bots need new ways around it.
        AssetDatabase.Use(AssetDatabase.Current);
        Waiting.Clear();
    }

    /// <summary>The asset as the next match will have it.</summary>
    internal static AssetObject Newest(string guid) => Waiting.GetValueOrDefault(guid) ?? Find(guid)
        ?? throw new InvalidOperationException($"'looks/{guid}' describes nothing: {Folder} holds no file of that name.");

    internal static AssetObject? Find(string? guid)
    {
        if (AssetDatabase.Current.Get<AssetObject>(1) == null)
            Load();
        return AssetDatabase.Current.FindOrNull(guid);
    }

    /// <summary>Puts a changed copy in the place of its asset: at once, or when the running match is over.</summary>
    internal static void Change(AssetObject changed)
    {
        if (changed != Newest(changed.Guid))
            Waiting[changed.Guid] = changed;
        Prepare();
    }
}
