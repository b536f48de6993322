namespace Thornmaw.Engine;

/// <summary>Finds content files: the folder "assets" beside the program, or above it while the game is being made.</summary>
public static class Content
{
    private static string? _folder;

    /// <summary>The content folder. Tests may point it elsewhere.</summary>
    public static string Folder
    {
        get => _folder ??= Search();
        set => _folder = Path.GetFullPath(value);
    }

    /// <summary>Where results that can be made again are kept between runs.</summary>
    public static string CacheFolder { get; set; } = Path.Combine(Application.UserFolder, "Thornmaw", "cache");

    /// <summary>The full path of a file that is named relative to the content folder, with forward slashes.</summary>
    public static string PathOf(string name) => Path.Combine(Folder, name);

    private static string Search()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            var candidate = Path.Combine(folder.FullName, "assets");
            if (Directory.Exists(candidate))
                return candidate;
        }
        throw new DirectoryNotFoundException($"No folder 'assets' in or above {AppContext.BaseDirectory}.");
    }
}
