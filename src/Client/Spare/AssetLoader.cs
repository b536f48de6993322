using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>
/// Loads assets by a path whose first part names their source. The first registered service that knows the source answers;
/// without one there is no such asset.
/// </summary>
public static class AssetLoader
{
    private static readonly List<IAssetLoaderService<EngineObject>> loaderServices = [];

    static AssetLoader() => GameLoop.WasReset += loaderServices.Clear;

    public static void RegisterLoaderService(IAssetLoaderService<EngineObject> service)
    {
        if (!loaderServices.Contains(service))
            loaderServices.Add(service);
    }

    public static void UnregisterLoaderService(IAssetLoaderService<EngineObject> service) => loaderServices.Remove(service);

    public static T? LoadAsset<T>(string sourceLibrary, string localPath) where T : class =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.LoadAsset<T>(localPath);

    public static Promise<T?> LoadAssetAsync<T>(string sourceLibrary, string localPath) where T : class =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.LoadAssetAsync<T>(localPath) ?? Promise<T?>.Rejected(NoService());

    public static IEnumerable<T> LoadAllAssets<T>(string sourceLibrary, string rootPath) where T : class =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.LoadAllAssets<T>(rootPath) ?? [];

    public static Promise<IEnumerable<T>> LoadAllAssetsAsync<T>(string sourceLibrary, string rootPath) where T : class =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.LoadAllAssetsAsync<T>(rootPath) ?? Promise<IEnumerable<T>>.Rejected(NoService());

    public static void UnloadAllAssets(string sourceLibrary, bool forceUnload) =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.UnloadAllAssets(forceUnload);

    public static void UnloadAsset(string sourceLibrary, EngineObject asset, bool forceUnload) =>
        GetLoaderServiceForSourceLibrary(sourceLibrary)?.UnloadAsset(asset, forceUnload);

    /// <summary>The source that an asset came from; nothing when no service knows it.</summary>
    public static string? GetSourceLibraryFromAsset(EngineObject asset) =>
        loaderServices.Select(service => service.GetSourceLibraryWithAsset(asset)).FirstOrDefault(static library => !string.IsNullOrEmpty(library));

    /// <summary>Loads by the whole path: "Resources/Sword.svg".</summary>
    public static T? PathToAsset<T>(string fullpath) where T : class =>
        LoadAsset<T>(Path.GetDirectoryName(fullpath) ?? "", Path.GetFileNameWithoutExtension(fullpath));

    public static string AssetToPath(EngineObject? asset) =>
        asset is null ? "" : Path.Join(GetSourceLibraryFromAsset(asset), asset.Name);

    public static IAssetLoaderService<EngineObject>? GetLoaderServiceForSourceLibrary(string sourceLibrary) =>
        loaderServices.Find(service => service.SupportsSourceLibrary(sourceLibrary));

    /// <summary>The first part of a path, in lower case: "bundle" for "bundle:/a/b", "Bundle/a" and "bundle" alike.</summary>
    public static string GetSourceLibraryFromPath(string fullpath) => fullpath.Split(':', '/')[0].ToLowerInvariant();

    private static InvalidOperationException NoService() => new("No AssetLoader supports the target source library");
}
