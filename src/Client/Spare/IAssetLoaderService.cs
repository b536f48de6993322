using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>Finds assets of one source: a bundle, or what came with the game.</summary>
public interface IAssetLoaderService<in TAsset> where TAsset : EngineObject
{
    /// <summary>Whether this service loads the paths that begin with this source.</summary>
    bool SupportsSourceLibrary(string sourceLibrary);

    bool ContainsAsset(string sourceLibrary, TAsset asset);

    /// <summary>The beginning of the asset's path; nothing when it lies elsewhere.</summary>
    string? GetSourceLibraryWithAsset(TAsset asset);

    T? LoadAsset<T>(string localPath) where T : class;

    Promise<T?> LoadAssetAsync<T>(string localPath) where T : class;

    IEnumerable<T> LoadAllAssets<T>(string rootPath) where T : class;

    Promise<IEnumerable<T>> LoadAllAssetsAsync<T>(string rootPath) where T : class;

    /// <summary>When forced, unloads the asset at once; otherwise all assets that nobody refers to.</summary>
    void UnloadAsset(TAsset asset, bool forceUnload);

    void UnloadAllAssets(bool forceUnload);
}
