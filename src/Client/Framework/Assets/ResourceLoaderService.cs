using Thornmaw.Engine;

namespace Corvane.AssetBundles;

/// <summary>Finds assets by name: first among those that ship with the game, then in the loaded bundles.</summary>
public static class ResourceLoaderService
{
    /// <summary>Null if there is no such asset.</summary>
    public static T? Load<T>(string path) where T : class => Resources.Load<T>(path) ?? BundleWith(path)?.Load<T>(path);

    /// <summary>Resolves with null if there is no such asset.</summary>
    public static Promise<T?> LoadAsync<T>(string path) where T : class =>
        Resources.LoadAsync<T>(path).Then(found =>
            found is null && BundleWith(path) is { } bundle ? bundle.LoadAsync<T>(path) : Promise<T?>.Resolved(found));

    // Only the first bundle with an asset of that name is asked, even if that asset is of another type.
    private static AssetBundle? BundleWith(string path) =>
        AssetBundleService.Instance.bundles.FirstOrDefault(bundle => bundle.Contains(path));
}
