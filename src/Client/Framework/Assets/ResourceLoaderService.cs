using Thornmaw.Engine;

namespace Corvane.AssetBundles;

/// <summary>Finds assets by name, in what came with the game and then in the bundles that have been loaded.</summary>
public static class ResourceLoaderService
{
    /// <summary>Nothing when no place has it.</summary>
    public static T? Load<T>(string path) where T : class => Resources.Load<T>(path) ?? BundleWith(path)?.Load<T>(path);

    /// <summary>Resolves with nothing when no place has it.</summary>
    public static Promise<T?> LoadAsync<T>(string path) where T : class =>
        Resources.LoadAsync<T>(path).Then(found =>
            found is null && BundleWith(path) is { } bundle ? bundle.LoadAsync<T>(path) : Promise<T?>.Resolved(found));

    // The first that has the name decides, whatever kind of asset it is there.
    private static AssetBundle? BundleWith(string path) =>
        AssetBundleService.Instance.bundles.FirstOrDefault(bundle => bundle.Contains(path));
}
