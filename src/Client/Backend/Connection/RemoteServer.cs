using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A server on another machine, reached over TLS.</summary>
public sealed class RemoteServer : IGameServer
{
    private const int DefaultPort = 7777;

    /// <param name="address">HOST or HOST:PORT.</param>
    /// <param name="fingerprint">That of the server's identity; null if a certificate authority vouches for the host.</param>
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
        Route = ServerRoute.OverNetwork(uri, Fingerprint, names => Names = names);
    }

    /// <summary>HOST:PORT.</summary>
    public string Address { get; }

    public string? Fingerprint { get; }

    public IReadOnlyList<string> Names { get; private set; } = [];

    public ServerRoute Route { get; }

    public string Explain(ServiceError failure)
    {
        var isDown = failure.Code == ServiceError.ConnectionLost;
        return $"{failure.Message}\n{(isDown ? failure.Details : "")}".TrimEnd()
            + $"\n\nYou play on {Address}.{(isDown ? " Ask its host whether it runs." : "")}"
            // Whoever leaves for the built-in server stays there, also at later starts.
            + $" If you play on this computer meanwhile, start the game with --server {Address} to come back.";
    }

    public void Dispose() { }
}
