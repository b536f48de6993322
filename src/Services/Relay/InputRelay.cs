using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>
/// Carries match input past the queue of requests: as datagrams where they get through, otherwise on the ordered channel.
/// </summary>
internal sealed class InputRelay : IDisposable
{
    /// <summary>First byte of an input message on the ordered channel; no other message starts with it.</summary>
    public const byte Mark = 0xC1;

    /// <summary>
    /// The length of a probe, which the receiver sends back unchanged. Until an address has done so, nothing else is sent to
    /// it: otherwise a client could name somebody else's address and flood it with a whole match.
    /// </summary>
    public const int ProofLength = 8;

    private readonly ConcurrentDictionary<long, MatchSeat> _seats = [];
    private readonly MatchClock[] _clocks;
    private readonly Socket? _socket;
    private volatile bool _stopping;

    public InputRelay(ServiceOptions options)
    {
        // Sealing and sending cost more than one core has, once some hundred matches run.
        var threads = options.DatagramPort is null ? 1 : Math.Max(1, Environment.ProcessorCount / 2);
        _clocks = [.. Enumerable.Range(0, threads).Select(_ => new MatchClock(options.IsDriven))];
        if (options.IsDriven || options.DatagramPort is not { } port)
            return;
        // The socket takes IPv4 and IPv6, unless the system has IPv6 switched off.
        _socket = new Socket(SocketType.Dgram, ProtocolType.Udp) { ReceiveBufferSize = 4 << 20 };
        _socket.Bind(new IPEndPoint(_socket.AddressFamily == AddressFamily.InterNetwork ? IPAddress.Any : IPAddress.IPv6Any, port));
        Port = ((IPEndPoint)_socket.LocalEndPoint!).Port;
        for (var i = 0; i < threads; i++)
            new Thread(ReceiveDatagrams) { Name = "Match input", IsBackground = true, Priority = ThreadPriority.AboveNormal }.Start();
    }

    /// <summary>Where datagrams are taken; 0 when none are.</summary>
    public int Port { get; }

    public void Open(MatchExchange match) => _clocks.MinBy(clock => clock.MatchCount)!.Add(match);

    /// <summary>Closes the ticks that are due, in every match.</summary>
    public void Update()
    {
        foreach (var clock in _clocks)
            clock.Update();
    }

    /// <summary>The message as it travels on the ordered channel.</summary>
    public static byte[] Marked(ReadOnlySpan<byte> message) => [Mark, .. message];

    public void Close(MatchExchange match)
    {
        foreach (var clock in _clocks)
            clock.Remove(match);
        match.Close();
    }

    public void Remember(MatchSeat seat) => _seats[seat.Number] = seat;

    public void Forget(MatchSeat seat) => _seats.TryRemove(seat.Number, out _);

    /// <summary>Takes input that came on the ordered channel, on whatever thread that was.</summary>
    public static void Receive(Visitor visitor, ReadOnlySpan<byte> message)
    {
        if (visitor.Seat is not { } seat)
            return;
        // A client that sends on the channel receives no datagrams, so its answers go there too.
        seat.Address = null;
        seat.Match.Receive(seat, message[1..]);
    }

    public void Send(MatchSeat seat, ReadOnlySpan<byte> message)
    {
        if (_socket is null || seat.Address is not { } address || message.Length > Limits.DatagramBytes - DatagramSeal.Overhead)
        {
            seat.Visitor.SendNow(Marked(message));
            return;
        }
        SendDatagram(seat, address, message);
    }

    private void SendDatagram(MatchSeat seat, SocketAddress address, ReadOnlySpan<byte> message)
    {
        Span<byte> datagram = stackalloc byte[Limits.DatagramBytes];
        var length = seat.Seal!.Close(seat.Number, message, datagram);
        try
        {
            _socket!.SendTo(datagram[..length], SocketFlags.None, address);
        }
        catch (SocketException)
        {
            // Treated like a lost datagram: the next one repeats everything.
        }
    }

    public void Dispose()
    {
        _stopping = true;
        foreach (var clock in _clocks)
            clock.Dispose();
        _socket?.Dispose();
    }

    private void ReceiveDatagrams()
    {
        var datagram = new byte[Limits.DatagramBytes];
        var message = new byte[Limits.DatagramBytes];
        var sender = new SocketAddress(_socket!.AddressFamily);
        while (!_stopping)
        {
            try
            {
                var length = _socket.ReceiveFrom(datagram, SocketFlags.None, sender);
                if (!_seats.TryGetValue(DatagramSeal.TicketOf(datagram.AsSpan(0, length)), out var seat))
                    continue;
                int size;
                lock (seat)
                {
                    var seal = seat.Seal ??= new DatagramSeal(seat.Key, isServer: true);
                    if (!seal.TryOpen(datagram.AsSpan(0, length), message, out size))
                        continue;
                    seat.Address = Prove(seat, sender, message.AsSpan(0, size), length) ? seat.ProvenAddress : seat.Address;
                }
                if (size != ProofLength)
                    seat.Match.Receive(seat, message.AsSpan(0, size));
            }
            catch (SocketException)
            {
                // The system reports a client that has gone as an error of this socket. The others aren't affected.
            }
            catch (ObjectDisposedException)
            {
                return;
            }
        }
    }

    /// <summary>Whether the seat's client is at this address. Until that is proven, its datagrams get a probe back.</summary>
    private bool Prove(MatchSeat seat, SocketAddress sender, ReadOnlySpan<byte> message, int length)
    {
        if (sender.Equals(seat.ProvenAddress))
            return true;
        if (!sender.Equals(seat.ClaimedAddress))
            (seat.ClaimedAddress, seat.Proof) = (Copy(sender), RandomNumberGenerator.GetBytes(ProofLength));
        if (message.SequenceEqual(seat.Proof))
        {
            seat.ProvenAddress = seat.ClaimedAddress;
            return true;
        }
        if (length >= DatagramSeal.Overhead + ProofLength)
            SendDatagram(seat, sender, seat.Proof);
        return false;
    }

    private static SocketAddress Copy(SocketAddress address)
    {
        var copy = new SocketAddress(address.Family, address.Size);
        address.Buffer.Span[..address.Size].CopyTo(copy.Buffer.Span);
        return copy;
    }
}
