using System.Text.Json;

namespace Corvane.AssetBundles;

/// <summary>A bundle that the server offers.</summary>
public sealed record BundleManifestItem(string BundlePlatform, string BundleName, int BundleVersion)
{
    /// <summary>
    /// The bundles of a manifest that are meant for this program. Names become part of URLs and cache folders, so a bundle whose
    /// name could point elsewhere is left out.
    /// </summary>
    /// <exception cref="JsonException">The text is no manifest.</exception>
    public static List<BundleManifestItem> Read(string json)
    {
        var items = JsonSerializer.Deserialize<List<BundleManifestItem?>>(json) ?? [];
        return [.. items.OfType<BundleManifestItem>().Where(static item => item.BundlePlatform == AssetBundleService.Platform && item.HasSafeName())];
    }

    private bool HasSafeName()
    {
        if (BundleName is { Length: > 0 and < 100 } && BundleName.Trim('.') != ""
            && BundleName.All(static letter => char.IsAsciiLetterOrDigit(letter) || letter is '.' or '-' or '_'))
            return true;
        Thornmaw.Engine.Log.Warning($"The manifest names a bundle '{BundleName}', which is no plain file name. It is left out.");
        return false;
    }
}
