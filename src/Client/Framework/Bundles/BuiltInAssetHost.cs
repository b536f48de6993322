using System.Net;

namespace Corvane.AssetBundles;

/// <summary>
/// Stands in for the asset server inside the process, and offers no bundles: the game ships with everything that it needs.
/// Requests to any other host go over the network.
/// </summary>
public sealed class BuiltInAssetHost() : DelegatingHandler(new SocketsHttpHandler())
{
    private const string Host = "assets.thornmaw.invalid";

    /// <summary>The top-level domain "invalid" is reserved, so no real server can have this name.</summary>
    public const string Address = Host + "/game";

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (request.RequestUri?.Host != Host)
            return base.SendAsync(request, cancellationToken);
        var isManifest = request.RequestUri.AbsolutePath.EndsWith("/manifest.json", StringComparison.Ordinal);
        return Task.FromResult(new HttpResponseMessage(isManifest ? HttpStatusCode.OK : HttpStatusCode.NotFound)
        {
            RequestMessage = request,
            Content = new StringContent("[]"),
        });
    }
}
