namespace Thornmaw.Services;

/// <summary>How to reach a server. The client uses it again after every lost connection.</summary>
/// <param name="Open">Opens a new line; its task fails when the server can't be reached.</param>
public sealed record ServerRoute(Func<Task<IChannel>> Open)
{
    private static readonly TimeSpan ConnectTimeout = TimeSpan.FromSeconds(8);

    /// <param name="core">Called at every attempt; returns null while the server is down.</param>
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
    /// <param name="met">Called on every new line with the names that the server has proven, the most lasting first.</param>
    public static ServerRoute OverNetwork(Uri server, string? trusted, Action<IReadOnlyList<string>>? met = null) => new(async () =>
    {
        using var timeout = new CancellationTokenSource(ConnectTimeout);
        var channel = await WebSocketChannel.Connect(server, trusted, timeout.Token).ConfigureAwait(false);
        met?.Invoke(channel.ServerNames);
        return channel;
    });
}
