namespace Thornmaw.Services;

/// <summary>The way to a server, which a client takes again after every cut.</summary>
/// <param name="Open">Opens a new line; its task fails when the server can't be reached.</param>
/// <param name="DatagramHost">Where to send match input as datagrams; nothing for a server in the same process.</param>
public sealed record ServerRoute(Func<Task<IChannel>> Open, string? DatagramHost = null)
{
    private static readonly TimeSpan ConnectTimeout = TimeSpan.FromSeconds(8);

    /// <param name="core">Asked at every attempt; nothing stands for a server that is down.</param>
    public static ServerRoute InProcess(Func<ServiceCore?> core) => new(() =>
    {
        if (core() is not { } server)
            return Task.FromException<IChannel>(new IOException("The server is not running."));
        var (clientEnd, serverEnd) = MemoryChannel.CreatePair();
        server.Accept(serverEnd);
        return Task.FromResult<IChannel>(clientEnd);
    });

    /// <param name="server">Like "wss://house.example:7777".</param>
    /// <param name="trusted">The fingerprint of the server's identity; without it an authority must vouch for the host.</param>
    /// <param name="met">Told on every new line what the server has proven to be, the most lasting first.</param>
    public static ServerRoute OverNetwork(Uri server, string? trusted, Action<IReadOnlyList<string>>? met = null) => new(async () =>
    {
        using var timeout = new CancellationTokenSource(ConnectTimeout);
        var channel = await WebSocketChannel.Connect(server, trusted, timeout.Token).ConfigureAwait(false);
        met?.Invoke(channel.ServerNames);
        return channel;
    }, server.IdnHost);
}
