using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A server on another machine, reached over TLS.</summary>
public sealed class RemoteServer : IGameServer
{
    private const int DefaultPort = 7777;

    /// <param name="address">HOST or HOST:PORT.</param>
    /// <param name="fingerprint">Of the one certificate that is accepted; without it an authority must vouch for the host.</param>
    /// <exception cref="ArgumentException">One of the two is malformed.</exception>
    public RemoteServer(string address, string? fingerprint)
    {
        var hasPort = address.LastIndexOf(':') > address.LastIndexOf(']');
        if (!Uri.TryCreate(hasPort ? $"wss://{address}" : $"wss://{address}:{DefaultPort}", UriKind.Absolute, out var uri)
            || uri is not { PathAndQuery: "/", UserInfo: "", Fragment: "" })
            throw new ArgumentException($"Not a server's address: {address}. Write it like house.example:{DefaultPort}, or 'local'.");
        Fingerprint = string.IsNullOrEmpty(fingerprint) ? null : fingerprint.Replace(":", "").ToUpperInvariant();
        if (Fingerprint is not null && (Fingerprint.Length != 64 || !Fingerprint.All(char.IsAsciiHexDigit)))
            throw new ArgumentException($"Not a fingerprint: {fingerprint}. Copy the 64 letters and digits that the server prints when it starts.");
        Address = $"{uri.Host}:{uri.Port}";
        Route = ServerRoute.OverNetwork(uri, Fingerprint);
    }

    /// <summary>HOST:PORT.</summary>
    public string Address { get; }

    public string? Fingerprint { get; }

    /// <summary>The certificate where there is one, so that accounts survive a home server's change of address.</summary>
    public string Identity => Fingerprint ?? Address;

    public string Advice => $"You are playing on {Address}. To play on this machine alone, start the game with --server local.";

    public ServerRoute Route { get; }

    public void Dispose() { }
}
