using System.Collections;
using System.Text.Json;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Corvane.AssetBundles;

/// <summary>
/// Asks the server which bundles there are, loads those that are in the cache already and downloads others on demand.
/// Loaded bundles are kept for the whole run.
/// </summary>
public sealed class AssetBundleService(AssetBundleManager manager, string remoteServerURL)
{
    private readonly List<AssetBundle> _bundles = [];

    public static AssetBundleService Instance => AssetBundleManager.Instance.Service;

    /// <summary>The builds for all systems share one kind of bundle, under this name.</summary>
    public static string Platform => "Android";

    public string RemoteServerURL => remoteServerURL;

    /// <summary>In the order in which they were loaded.</summary>
    public IReadOnlyList<AssetBundle> bundles => _bundles;

    /// <summary>Progress of a download, from 0 to 1.</summary>
    public BrakkaAction<float> OnProgress { get; } = new();

    /// <summary>The bytes received so far, and the response's Content-Length header if it has one.</summary>
    public BrakkaAction<long, string?> OnFileSize { get; } = new();

    /// <summary>The manifest or a bundle could not be loaded; the text says why.</summary>
    public BrakkaAction<string> OnBundleLoadError { get; } = new();

    /// <summary>The bundles that still have to be downloaded.</summary>
    public BrakkaAction<List<BundleManifestItem>> OnManifest { get; } = new();

    public string ManifestUrl => $"http://{RemoteServerURL}/manifest.json?nocache={Guid.NewGuid()}";

    public string ComposeUrl(string path) => $"http://{RemoteServerURL}/{Platform}/{path}";

    /// <summary>A routine that ends in <see cref="OnManifest"/> or in <see cref="OnBundleLoadError"/>.</summary>
    public IEnumerator GetManifest()
    {
        Log.Information("Requesting Manifest");
        using var request = WebRequest.Get(ManifestUrl);
        yield return request.Send();
        if (request.Error != "")
        {
            OnBundleLoadError.Invoke($"Manifest Error: {request.Error}");
            yield break;
        }
        Log.Information($"Manifest Received:{request.Text}");
        if (Read(request.Text) is not { } items)
            yield break;
        var pending = new List<BundleManifestItem>();
        foreach (var item in items)
        {
            var isCached = BundleCache.IsCached(item.BundleName, VersionOf(item.BundleName, item.BundleVersion));
            Log.Information($"Bundle Found: {item.BundleName} , Version: {item.BundleVersion}, Cached: {isCached}");
            if (isCached)
                manager.StartRoutine(DownloadBundle(manager, item.BundleName, item.BundleVersion));
            else
                pending.Add(item);
        }
        OnManifest.Invoke(pending);
    }

    /// <summary>
    /// A routine that loads one bundle, from the cache if this version is there, and removes the previous version from the cache.
    /// Progress is reported by a second routine, which runs on the component.
    /// </summary>
    public IEnumerator DownloadBundle(Behaviour attach, string bundleName, int bundleVersion)
    {
        using var request = WebRequest.GetBundle(ComposeUrl(bundleName), VersionOf(bundleName, bundleVersion));
        attach.StartRoutine(ReportProgress(request));
        yield return request.Send();
        if (request.Error != "" || request.Bundle is not { } bundle)
        {
            Log.Error(request.Error);
            OnBundleLoadError.Invoke($"Bundle Error: {request.Error}");
            yield break;
        }
        _bundles.Add(bundle);
        if (bundleVersion > 0)
            BundleCache.Clear(bundle.Name, VersionOf(bundleName, bundleVersion - 1));
    }

    /// <summary>A routine that reports once a frame, and a last time when the request has ended.</summary>
    public IEnumerator ReportProgress(WebRequest request)
    {
        while (!request.IsDone)
        {
            Report();
            yield return null;
        }
        Report();

        void Report()
        {
            OnFileSize.Invoke(request.DownloadedBytes, request.GetHeader("Content-Length"));
            OnProgress.Invoke(request.Progress);
        }
    }

    private Hash128 VersionOf(string bundleName, int version) => Hash128.Of($"{ComposeUrl(bundleName)}_{version}");

    private List<BundleManifestItem>? Read(string json)
    {
        try
        {
            return BundleManifestItem.Read(json);
        }
        catch (JsonException mistake)
        {
            OnBundleLoadError.Invoke($"Manifest Error: {mistake.Message}");
            return null;
        }
    }
}
