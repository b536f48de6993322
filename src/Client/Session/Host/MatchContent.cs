using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

/// <summary>Reads the content of matches from its folder.</summary>
public static class MatchContent
{
    public static string Folder => Engine.Content.PathOf("match");

    /// <summary>The texts of all files, for those who check or change them.</summary>
    public static List<ContentFile> ReadFiles(string folder) =>
    [
        .. Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories)
            .Select(path => new ContentFile(Path.GetRelativePath(Engine.Content.Folder, path), File.ReadAllText(path))),
    ];

    /// <summary>Reads the content and makes matches play with it.</summary>
    /// <exception cref="MatchContentException">Something in the files is wrong; the message names file and field.</exception>
    public static void Load() => AssetDatabase.Use(ContentLoader.Load(ReadFiles(Folder)));

    /// <summary>Reads the content unless there is some already.</summary>
    public static void Prepare()
    {
        if (!AssetDatabase.Current.All.Any())
            Load();
    }
}
