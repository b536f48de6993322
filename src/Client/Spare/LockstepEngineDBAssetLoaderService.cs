using Thornmaw.Client;
using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>Loads the data assets of the match's content by their GUIDs. They stay loaded as long as the content does.</summary>
public sealed class LockstepEngineDBAssetLoaderService : Behaviour, IAssetLoaderService<EngineObject>
{
    public bool SupportsSourceLibrary(string sourceLibrary) => AssetLoader.GetSourceLibraryFromPath(sourceLibrary) is "lockstep" or "enginedb";

    public bool ContainsAsset(string sourceLibrary, EngineObject asset) => asset is LockstepAsset wrapper && Looks.Wrapper(wrapper.Guid) == wrapper;

    public string? GetSourceLibraryWithAsset(EngineObject asset) => ContainsAsset("", asset) ? "Lockstep" : null;

    public T? LoadAsset<T>(string localPath) where T : class => Looks.Wrapper(localPath) as T;

    public Promise<T?> LoadAssetAsync<T>(string localPath) where T : class => LoadAsset<T>(localPath) is { } found
        ? Promise<T?>.Resolved(found)
        : Promise<T?>.Rejected(new ArgumentException("Asset does not exist in Lockstep DB"));

    public IEnumerable<T> LoadAllAssets<T>(string rootPath) where T : class => Looks.Wrappers<T>();

    public Promise<IEnumerable<T>> LoadAllAssetsAsync<T>(string rootPath) where T : class =>
        Promise<IEnumerable<T>>.Resolved(LoadAllAssets<T>(rootPath));

    public void UnloadAsset(EngineObject asset, bool forceUnload) { }

    public void UnloadAllAssets(bool forceUnload) { }
}
