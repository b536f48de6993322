using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>Loads the game's own assets. It accepts paths of every source, so register it last.</summary>
public sealed class ResourcesAssetLoaderService : Behaviour, IAssetLoaderService<EngineObject>
{
    public bool SupportsSourceLibrary(string sourceLibrary) => true;

    public bool ContainsAsset(string sourceLibrary, EngineObject asset) => Resources.Load<EngineObject>(asset.Name) is not null;

    public string? GetSourceLibraryWithAsset(EngineObject asset) => ContainsAsset("", asset) ? "Resources" : null;

    public T? LoadAsset<T>(string localPath) where T : class => Resources.Load<T>(localPath);

    public Promise<T?> LoadAssetAsync<T>(string localPath) where T : class => Resources.LoadAsync<T>(localPath)
        .Then<T?>(static found => found ?? throw new ArgumentException("Asset does not exist in Resources"));

    public IEnumerable<T> LoadAllAssets<T>(string rootPath) where T : class => Resources.LoadAll<T>(rootPath);

    public Promise<IEnumerable<T>> LoadAllAssetsAsync<T>(string rootPath) where T : class =>
        Promise<IEnumerable<T>>.Resolved(LoadAllAssets<T>(rootPath));

    public void UnloadAsset(EngineObject asset, bool forceUnload)
    {
        if (forceUnload || Resources.Loaded.Contains(asset))
            Resources.Unload(asset);
        else
            Resources.UnloadUnused();
    }

    public void UnloadAllAssets(bool forceUnload)
    {
        if (!forceUnload)
            Resources.UnloadUnused();
        else
            foreach (var asset in Resources.Loaded.ToArray())
                Resources.Unload(asset);
    }
}
