namespace Thornmaw.Services;

/// <summary>Connects a client and a server that live in one process.</summary>
public sealed class MemoryChannel : IChannel
{
    private readonly Lock _gate = new();
    private MemoryChannel _other = null!;
    private List<byte[]>? _beforeStart = [];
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
        lock (_gate)
        {
            var early = _beforeStart;
            _beforeStart = null;
            early?.ForEach(Arrive);
        }
        // The other end may have gone before anybody listened here.
        if (Volatile.Read(ref _closed) != 0)
            Closed?.Invoke();
    }

    public void Send(byte[] message)
    {
        if (Volatile.Read(ref _closed) == 0)
            _other.Arrive(message);
    }

    public void Close()
    {
        if (Interlocked.Exchange(ref _closed, 1) != 0)
            return;
        Closed?.Invoke();
        _other.Close();
    }

    private void Arrive(byte[] message)
    {
        lock (_gate)
        {
            if (_beforeStart is not null)
            {
                _beforeStart.Add(message);
                return;
            }
        }
        Received?.Invoke(message);
    }
}
