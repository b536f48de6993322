using System.Collections.Concurrent;
using System.Net.Sockets;
using Thornmaw.Lockstep;

namespace Thornmaw.Services;

/// <summary>
/// Sends match input to the server: as datagrams when they get through, and on the ordered channel as long as none has come
/// back. Starting with both doubles the messages for a second, but works at once for players whose router blocks datagrams.
/// </summary>
internal sealed class RelayInputLine(ServiceClient client) : ICommunicator
{
    private const double SilentSeconds = 1;

    private readonly ConcurrentQueue<byte[]> _fromChannel = new();
    private readonly byte[] _datagram = new byte[Limits.DatagramBytes];
    private readonly byte[] _message = new byte[Limits.DatagramBytes];
    private Socket? _socket;
    private DatagramSeal? _seal;
    private int _receivedCount;
    private long _ticket;
    private long? _lastDatagram;

    /// <summary>0 when the server takes no datagrams.</summary>
    public int ServerPort { get; set; }

    /// <summary>The port to send to in place of the server's, for tests that put a simulated network in between.</summary>
    public int? Detour { get; set; }

    /// <summary>Counts the messages that have arrived, whichever way.</summary>
    public int ReceivedCount => Volatile.Read(ref _receivedCount);

    public void Open(long ticket, byte[] key)
    {
        Close();
        _ticket = ticket;
        if (ServerPort == 0 || client.ServerHost is not { } host)
            return;
        _seal = new DatagramSeal(key, isServer: false);
        try
        {
            _socket = new Socket(SocketType.Dgram, ProtocolType.Udp) { Blocking = false };
            _socket.Connect(host, Detour ?? ServerPort);
        }
        catch (SocketException)
        {
            _socket?.Dispose();
            _socket = null;
        }
    }

    public void Close()
    {
        _socket?.Dispose();
        _seal?.Dispose();
        (_socket, _seal, _lastDatagram) = (null, null, null);
        _fromChannel.Clear();
    }

    public void Send(ReadOnlySpan<byte> message)
    {
        if (_socket is not null && message.Length <= Limits.DatagramBytes - DatagramSeal.Overhead)
        {
            SendDatagram(_socket, message);
            if (_lastDatagram is { } heard && client.Time.GetElapsedTime(heard).TotalSeconds < SilentSeconds)
                return;
        }
        client.SendInput(message);
    }

    public bool TryReceive(out ReadOnlySpan<byte> message)
    {
        while (_socket is not null)
        {
            var length = _socket.Receive(_datagram, SocketFlags.None, out var error);
            // No datagram has come, or the server's port is closed, or a router reports that it can't be reached.
            if (error != SocketError.Success)
                break;
            if (!_seal!.TryOpen(_datagram.AsSpan(0, length), _message, out var size))
                continue;
            _lastDatagram = client.Time.GetTimestamp();
            Interlocked.Increment(ref _receivedCount);
            message = _message.AsSpan(0, size);
            if (size != InputRelay.ProofLength)
                return true;
            SendDatagram(_socket, message);
        }
        if (_fromChannel.TryDequeue(out var marked))
        {
            message = marked.AsSpan(1);
            return true;
        }
        message = default;
        return false;
    }

    private void SendDatagram(Socket socket, ReadOnlySpan<byte> message)
    {
        var length = _seal!.Close(_ticket, message, _datagram);
        try
        {
            socket.Send(_datagram.AsSpan(0, length));
        }
        catch (SocketException)
        {
            // Treated like a lost datagram: the next message repeats its content.
        }
    }

    /// <summary>Called by the channel's own thread.</summary>
    public void ReceiveFromChannel(byte[] message)
    {
        Interlocked.Increment(ref _receivedCount);
        _fromChannel.Enqueue(message);
    }
}
