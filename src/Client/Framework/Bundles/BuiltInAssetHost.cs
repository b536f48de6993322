using System.Net;

namespace Corvane.AssetBundles;

/// <summary>
/// Answers for the asset server inside the process: there is nothing to download, since everything that the game needs
/// comes with it. All other addresses are asked over the network.
/// </summary>
public sealed class BuiltInAssetHost() : DelegatingHandler(new SocketsHttpHandler())
{
    private const string Host = "assets.thornmaw.invalid";

    /// <summary>No server on any network can have this name.</summary>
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
