using System.Collections;
using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>Loads the assets of one bundle of a build, which is fetched on first use.</summary>
public sealed class AssetBundleLoader(string bundleName, Behaviour runner, AssetBundleManifest manifest) : IAssetLoaderService<EngineObject>
{
    private AssetBundle? bundle;

    /// <summary>Blocks the game until the bundle is loaded, so this is for bundles that are in the cache.</summary>
    public static AssetBundle? GetAssetBundle(string bundleName, Hash128 version)
    {
        using var request = WebRequest.GetBundle(bundleName, version).Send();
        while (!request.IsDone)
            Thread.Sleep(1);
        return request.Bundle;
    }

    public static Promise<AssetBundle> GetAssetBundleAsync(Behaviour runner, string bundleName, Hash128 version)
    {
        var loaded = new Promise<AssetBundle>(bundleName);
        runner.StartRoutine(Load());
        return loaded;

        IEnumerator Load()
        {
            using var request = WebRequest.GetBundle(bundleName, version);
            yield return request.Send();
            if (request.Bundle is { } found)
                loaded.Resolve(found);
            else
                loaded.Reject(new FileNotFoundException("The AssetBundle could not be loaded", bundleName));
        }
    }

    public AssetBundle? GetAssetBundle() => bundle ??= GetAssetBundle(bundleName, manifest.GetHash(bundleName));

    public Promise<AssetBundle> GetAssetBundleAsync() => bundle is not null
        ? Promise<AssetBundle>.Resolved(bundle)
        : GetAssetBundleAsync(runner, bundleName, manifest.GetHash(bundleName)).Then(found => bundle = found);

    public bool SupportsSourceLibrary(string sourceLibrary) => AssetLoader.GetSourceLibraryFromPath(sourceLibrary) is "bundle" or "assetbundle";

    public bool ContainsAsset(string sourceLibrary, EngineObject asset) => GetAssetBundle()?.Load<EngineObject>(asset.Name) == asset;

    public string? GetSourceLibraryWithAsset(EngineObject asset) => ContainsAsset("", asset) ? bundle!.Name : null;

    public T? LoadAsset<T>(string localPath) where T : class => GetAssetBundle()?.Load<T>(localPath);

    public Promise<T?> LoadAssetAsync<T>(string localPath) where T : class => GetAssetBundleAsync().Then(found => found.Contains(localPath)
        ? found.LoadAsync<T>(localPath)
        : throw new FileNotFoundException($"the requested Asset does not exist on in the bundle ({bundleName})", localPath));

    public IEnumerable<T> LoadAllAssets<T>(string rootPath) where T : class => GetAssetBundle()?.LoadAll<T>() ?? [];

    public Promise<IEnumerable<T>> LoadAllAssetsAsync<T>(string rootPath) where T : class =>
        GetAssetBundleAsync().Then(static found => found.LoadAllAsync<T>()).Then<IEnumerable<T>>(static all => all);

    public void UnloadAsset(EngineObject asset, bool forceUnload)
    {
        if (forceUnload)
            Resources.Unload(asset);
        else
            Resources.UnloadUnused();
    }

    public void UnloadAllAssets(bool forceUnload) { }
}
