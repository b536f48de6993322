using Thornmaw.Engine;

namespace Thornmaw.Client.Tests;

/// <summary>Where a game under test keeps its files.</summary>
internal static class GameFolders
{
    /// <summary>Everything is new but the sculpted bodies: making them takes half a minute, and each is the same every time.</summary>
    public static void Use(string folder)
    {
        Application.PersistentFolder = Path.Combine(folder, "player");
        Content.CacheFolder = Path.Combine(AppContext.BaseDirectory, "cache");
        var bundles = Path.Combine(Content.CacheFolder, "bundles");
        if (Directory.Exists(bundles))
            Directory.Delete(bundles, recursive: true);
    }
}
