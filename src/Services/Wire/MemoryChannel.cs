namespace Thornmaw.Services;

/// <summary>Connects a client and a server that live in one process.</summary>
public sealed class MemoryChannel : IChannel
{
    private MemoryChannel _other = null!;
    private int _closed;

    private MemoryChannel() { }

    public Action<byte[]>? Received { get; set; }
    public Action? Closed { get; set; }

    public static (MemoryChannel Client, MemoryChannel Server) CreatePair()
    {
        var (client, server) = (new MemoryChannel(), new MemoryChannel());
        (client._other, server._other) = (server, client);
        return (client, server);
    }

    public void Start()
    {
        // The other end may have gone before anybody listened here.
        if (Volatile.Read(ref _closed) != 0)
            Closed?.Invoke();
    }

    public void Send(byte[] message)
    {
        if (Volatile.Read(ref _closed) == 0)
            _other.Received?.Invoke(message);
    }

    public void Close()
    {
        if (Interlocked.Exchange(ref _closed, 1) != 0)
            return;
        Closed?.Invoke();
        _other.Close();
    }
}
