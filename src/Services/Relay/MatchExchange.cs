using System.Net;
using System.Security.Cryptography;
using Thornmaw.Lockstep;

namespace Thornmaw.Services;

/// <summary>The exchange of inputs in one match, guarded so that the network's threads may take part.</summary>
internal sealed class MatchExchange
{
    public const int TicksPerSecond = 60;

    /// <summary>Every tick is kept, so a match that somebody never leaves must stop growing: after two hours.</summary>
    private const int MaxTicks = 2 * 60 * 60 * TicksPerSecond;

    private readonly Lock _gate = new();
    private readonly Dictionary<int, MatchSeat> _seats = [];
    private readonly Dictionary<int, int> _givenUp = [];
    private readonly InputRelay _relay;
    private readonly SessionServer _server;

    public MatchExchange(InputRelay relay, int[] actors, object? configuration, TimeProvider time)
    {
        (_relay, Actors, Configuration) = (relay, actors, configuration);
        _server = new SessionServer(actors, Send, new SessionServerSettings { TicksPerSecond = TicksPerSecond, Time = time });
    }

    /// <summary>No other match has it, also none in a room of the same name.</summary>
    public string Id { get; } = AccountBook.NewId(12);

    public int[] Actors { get; }

    /// <summary>What the master said about the match, as the referee has corrected it; everybody starts from it.</summary>
    public object? Configuration { get; }

    /// <summary>The newest tick that is decided.</summary>
    public int LastTick => _server.LastTick;

    /// <summary>The server has seen how it ended, so there is nothing to come back to.</summary>
    public bool IsOver { get; set; }

    public void CopyConfirmedTo(ConfirmedInputs reader)
    {
        lock (_gate)
            _server.CopyConfirmedTo(reader);
    }

    /// <summary>Lets a member of the room take part, or come back.</summary>
    public MatchStarted Admit(int actor, Visitor visitor)
    {
        var seat = new MatchSeat(this, actor, visitor);
        lock (_gate)
        {
            if (_seats.Remove(actor, out var old))
                _relay.Forget(old);
            _seats[actor] = seat;
        }
        visitor.Seat = seat;
        _relay.Remember(seat);
        return new(Id, Actors, Configuration, seat.Number, seat.Key);
    }

    public void Leave(int actor)
    {
        lock (_gate)
        {
            if (!_seats.Remove(actor, out var seat))
                return;
            _relay.Forget(seat);
            _server.Leave(actor);
        }
    }

    /// <summary>The member has left for good.</summary>
    public void GiveUp(int actor) => _givenUp.TryAdd(actor, LastTick);

    /// <summary>The tick in which the seat's player left for good; null while the seat is kept.</summary>
    public int? TickOfGivingUp(int seat) => _givenUp.TryGetValue(Actors[seat], out var tick) ? tick : null;

    public void Receive(MatchSeat seat, ReadOnlySpan<byte> message)
    {
        lock (_gate)
        {
            if (_seats.GetValueOrDefault(seat.Actor) != seat || LastTick >= MaxTicks)
                return;
            _server.Receive(seat.Actor, message);
            _server.Update();
        }
    }

    /// <summary>Closes the ticks that are due. A match that another thread has locked is left for the next call.</summary>
    public void Update()
    {
        if (LastTick >= MaxTicks || !_gate.TryEnter())
            return;
        try
        {
            _server.Update();
        }
        finally
        {
            _gate.Exit();
        }
    }

    public void Close()
    {
        lock (_gate)
        {
            foreach (var seat in _seats.Values)
                _relay.Forget(seat);
            _seats.Clear();
        }
    }

    private void Send(int actor, ReadOnlySpan<byte> message)
    {
        if (_seats.TryGetValue(actor, out var seat))
            _relay.Send(seat, message);
    }
}

/// <summary>One client's way into the exchange.</summary>
internal sealed class MatchSeat(MatchExchange match, int actor, Visitor visitor)
{
    public MatchExchange Match { get; } = match;
    public int Actor { get; } = actor;
    public Visitor Visitor { get; } = visitor;

    /// <summary>Names the seat on datagrams.</summary>
    public long Number { get; } = BitConverter.ToInt64(RandomNumberGenerator.GetBytes(8));

    public byte[] Key { get; } = RandomNumberGenerator.GetBytes(DatagramSeal.KeyLength);

    public DatagramSeal? Seal { get; set; }

    /// <summary>Where datagrams go; null while the client uses the ordered channel.</summary>
    public SocketAddress? Address { get; set; }

    /// <summary>An address that has sent back the <see cref="Proof"/>, which only its receiver could have read.</summary>
    public SocketAddress? ProvenAddress { get; set; }

    /// <summary>The address that the latest datagram from an unproven place came from.</summary>
    public SocketAddress? ClaimedAddress { get; set; }

    /// <summary>The random bytes that the claimed address has to send back.</summary>
    public byte[] Proof { get; set; } = [];
}
