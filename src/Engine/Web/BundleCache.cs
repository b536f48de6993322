using System.Diagnostics.CodeAnalysis;
using System.IO.Compression;

namespace Thornmaw.Engine;

/// <summary>
/// Downloaded bundles, unpacked in the cache folder by name and version. What is there is complete: a bundle is checked
/// and unpacked aside and then moved into its place.
/// </summary>
public static class BundleCache
{
    public const int LargestDownload = 256 << 20;
    private const long LargestUnpacked = 1L << 30;
    private const int MostFiles = 20_000;

    /// <summary>Where the bundles lie: in the cache folder, unless another one is set.</summary>
    [AllowNull]
    public static string Folder
    {
        get => field ?? Path.Combine(Content.CacheFolder, "bundles");
        set;
    }

    public static bool IsCached(string name, Hash128 version) => Directory.Exists(PathOf(name, version));

    /// <summary>Removes one version; true when it was there.</summary>
    public static bool Clear(string name, Hash128 version)
    {
        if (!IsCached(name, version))
            return false;
        Directory.Delete(PathOf(name, version), recursive: true);
        return true;
    }

    /// <summary>The name under which a bundle from that address is kept.</summary>
    public static string NameOf(string address) => Uri.UnescapeDataString(new Uri(address).AbsolutePath).Split('/')[^1];

    internal static AssetBundle Open(string name, Hash128 version) => new(name, PathOf(name, version));

    /// <exception cref="InvalidDataException">The archive is no harmless bundle; the message says why.</exception>
    internal static void Store(string name, Hash128 version, byte[] packed)
    {
        var place = PathOf(name, version);
        var aside = $"{place}.{Guid.NewGuid():N}";
        Directory.CreateDirectory(aside);
        try
        {
            Unpack(name, packed, aside);
            if (!Directory.Exists(place))
                Directory.Move(aside, place);
        }
        finally
        {
            if (Directory.Exists(aside))
                Directory.Delete(aside, recursive: true);
        }
    }

    // Names and sizes come from a server: nothing may be written outside the folder, and nothing may fill the disk.
    private static void Unpack(string name, byte[] packed, string folder)
    {
        using var archive = new ZipArchive(new MemoryStream(packed), ZipArchiveMode.Read);
        if (archive.Entries.Count > MostFiles)
            throw new InvalidDataException($"Bundle '{name}' holds more than {MostFiles} files.");
        var left = LargestUnpacked;
        var buffer = new byte[1 << 16];
        foreach (var entry in archive.Entries)
        {
            if (entry.FullName.EndsWith('/'))
                continue;
            var target = Path.GetFullPath(Path.Combine(folder, entry.FullName));
            if (entry.FullName.Contains('\\') || !target.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
                throw new InvalidDataException($"Bundle '{name}' holds a file that leaves its folder: '{entry.FullName}'.");
            if (!Resources.CanRead(target))
                throw new InvalidDataException($"Bundle '{name}' holds '{entry.FullName}', which is no data file of the game.");
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            using var source = entry.Open();
            using var file = File.Create(target);
            // The sizes in the archive's list may lie; what really comes out is counted.
            while (source.Read(buffer) is > 0 and var count)
            {
                left -= count;
                if (left < 0)
                    throw new InvalidDataException($"Bundle '{name}' unpacks to more than {LargestUnpacked >> 20} MB.");
                file.Write(buffer, 0, count);
            }
        }
    }

    private static string PathOf(string name, Hash128 version) =>
        name.Length is > 0 and < 100 && name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '.' or '-' or '_') && name.Trim('.') != ""
            ? Path.GetFullPath(Path.Combine(Folder, name, version.ToString()))
            : throw new ArgumentException($"'{name}' is no name for a bundle: letters, digits, dots and dashes are.", nameof(name));
}
