using Thornmaw.Engine;

namespace Thornmaw.Client.Tests;

/// <summary>Where a game under test keeps its files.</summary>
internal static class GameFolders
{
    public const string FirstPlayer = "player";

    /// <summary>Everything is new but the sculpted bodies: making them takes half a minute, and each is the same every time.</summary>
    /// <returns>The server that the game will sign in to.</returns>
    public static TestServer Use(string folder)
    {
        Application.PersistentFolder = Path.Combine(folder, FirstPlayer);
        Content.CacheFolder = Path.Combine(AppContext.BaseDirectory, "cache");
        var bundles = Path.Combine(Content.CacheFolder, "bundles");
        if (Directory.Exists(bundles))
            Directory.Delete(bundles, recursive: true);
        var server = new TestServer(Path.Combine(folder, "server"));
        ServerChoice.Override = server;
        return server;
    }

    public static void Remove(string folder, TestServer server)
    {
        server.Stop();
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
    }
}
