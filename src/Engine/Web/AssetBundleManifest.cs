namespace Thornmaw.Engine;

/// <summary>Tells which version of each bundle belongs to a build.</summary>
public sealed class AssetBundleManifest : DataAsset
{
    [Stored] private List<Entry> _bundles = [];

    public IEnumerable<string> Names => _bundles.Select(bundle => bundle.Name);

    /// <summary>Zero for a bundle that the build does not have.</summary>
    public Hash128 GetHash(string bundle) => _bundles.Find(entry => entry.Name == bundle).Version;

    [Storable]
    private struct Entry
    {
        [Stored] public string Name { get; set; }

        [Stored] public Hash128 Version { get; set; }
    }
}
