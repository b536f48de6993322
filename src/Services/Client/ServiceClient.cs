using System.Collections.Concurrent;

namespace Thornmaw.Services;

/// <summary>
/// A player's line to the server. Requests leave in order; their answers, and everything else that the server says, wait
/// until the program calls <see cref="Dispatch"/>, and are delivered there, never inside the request.
/// </summary>
public sealed class ServiceClient
{
    private readonly IChannel _channel;
    private readonly ConcurrentQueue<byte[]> _arrived = new();
    private readonly Queue<Action> _local = new();
    private readonly Dictionary<int, Pending> _pending = [];
    private readonly Dictionary<string, Action<object?>> _listeners = [];
    private int _lastNumber;
    private volatile bool _closed;

    /// <param name="serverHost">Where to send datagrams; nothing for a server in the same process.</param>
    public ServiceClient(IChannel channel, string? serverHost = null)
    {
        (_channel, ServerHost) = (channel, serverHost);
        channel.Received = Receive;
        channel.Closed = () => _closed = true;
        Accounts = new AccountClient(this);
        Database = new DatabaseClient(this);
        Relay = new RelayClient(this);
    }

    public AccountClient Accounts { get; }
    public DatabaseClient Database { get; }
    public RelayClient Relay { get; }

    public bool IsConnected => !_closed;

    internal string? ServerHost { get; }

    /// <summary>Raised once, inside <see cref="Dispatch"/>, when the line is cut.</summary>
    public event Action? Disconnected;

    /// <summary>Delivers what has arrived. To be called once a frame on the main thread.</summary>
    public void Dispatch()
    {
        // What these actions ask for anew is answered in a later frame.
        for (var count = _local.Count; count > 0; count--)
            _local.Dequeue()();
        var wasClosed = _closed;
        while (_arrived.TryDequeue(out var message))
            Deliver(Envelope.FromBytes(message));
        Relay.Dispatch();
        if (!wasClosed || Disconnected is null)
            return;
        var disconnected = Disconnected;
        Disconnected = null;
        foreach (var pending in _pending.Values.ToArray())
            pending.Failed(new(ServiceError.ConnectionLost, "The connection to the server was lost.", HttpCode: 0, Status: "ConnectionLost"));
        _pending.Clear();
        disconnected();
    }

    public void Disconnect() => _channel.Close();

    /// <summary>Exactly one of the two is called, later.</summary>
    internal void Request(string name, object? body, Action<object?>? answered = null, Action<ServiceError>? failed = null)
    {
        var number = ++_lastNumber;
        _pending[number] = new Pending(answered ?? (_ => { }), failed ?? (_ => { }));
        _channel.Send(new Envelope(number, name, body).ToBytes());
        if (_closed)
            Later(() => Fail(number));
    }

    internal void Listen(string name, Action<object?> listener) => _listeners.Add(name, listener);

    /// <summary>Runs in the next <see cref="Dispatch"/>.</summary>
    internal void Later(Action action) => _local.Enqueue(action);

    internal void SendInput(ReadOnlySpan<byte> message)
    {
        var marked = new byte[message.Length + 1];
        marked[0] = InputRelay.Mark;
        message.CopyTo(marked.AsSpan(1));
        _channel.Send(marked);
    }

    private void Receive(byte[] message)
    {
        if (message is [InputRelay.Mark, ..])
            Relay.ReceiveInput(message);
        else
            _arrived.Enqueue(message);
    }

    private void Deliver(Envelope message)
    {
        if (message.Number == 0)
        {
            _listeners.GetValueOrDefault(message.Name)?.Invoke(message.Body);
            return;
        }
        if (!_pending.Remove(message.Number, out var pending))
            return;
        if (message.Name == Envelope.Refused)
            pending.Failed(ServiceError.FromValue(message.Body));
        else
            pending.Answered(message.Body);
    }

    private void Fail(int number)
    {
        if (_pending.Remove(number, out var pending))
            pending.Failed(new(ServiceError.ConnectionLost, "There is no connection to the server.", HttpCode: 0, Status: "ConnectionLost"));
    }

    private sealed record Pending(Action<object?> Answered, Action<ServiceError> Failed);
}
