namespace Thornmaw.Lockstep;

/// <summary>How messages travel: every one takes the delay and up to the jitter more.</summary>
public readonly record struct LinkQuality(TimeSpan Delay, TimeSpan Jitter, int LostPercent, bool MayOvertake);

/// <summary>A session server and the ways to it inside one process, as bad as one wants them.</summary>
public sealed class MemoryNetwork
{
    private readonly TimeProvider _time;
    private readonly long _opened;
    private readonly Dictionary<int, Link> _links = [];
    private RngSession _random;

    public MemoryNetwork(IReadOnlyList<int> actors, SessionServerSettings settings, LinkQuality quality = default, int seed = 0)
    {
        _time = settings.Time;
        _opened = _time.GetTimestamp();
        _random = RngSession.FromSeed(seed);
        Quality = quality;
        Server = new(actors, (actor, message) => _links.GetValueOrDefault(actor)?.Down.Add(message), settings);
    }

    public SessionServer Server { get; }
    public LinkQuality Quality { get; set; }

    private long Now => _time.GetElapsedTime(_opened).Ticks;

    public ICommunicator Connect(int actor) => _links[actor] = new(this);

    public void Disconnect(int actor)
    {
        _links.Remove(actor);
        Server.Leave(actor);
    }

    /// <summary>Lets the server work on what has reached it.</summary>
    public void Update()
    {
        foreach (var (actor, link) in _links)
        {
            while (link.Up.TryTake(out var message))
                Server.Receive(actor, message);
        }
        Server.Update();
    }

    private sealed class Link(MemoryNetwork network) : ICommunicator
    {
        public Lane Up { get; } = new(network);
        public Lane Down { get; } = new(network);

        public void Send(ReadOnlySpan<byte> message) => Up.Add(message);
        public bool TryReceive(out ReadOnlySpan<byte> message) => Down.TryTake(out message);
    }

    private sealed class Lane(MemoryNetwork network)
    {
        private readonly PriorityQueue<byte[], (long Due, int Order)> _messages = new();
        private long _lastDue;
        private int _order;

        public void Add(ReadOnlySpan<byte> message)
        {
            var quality = network.Quality;
            if (network._random.Next(0, 100) < quality.LostPercent)
                return;
            var due = network.Now + quality.Delay.Ticks + network._random.Next(0, (int)quality.Jitter.Ticks);
            _lastDue = quality.MayOvertake ? due : long.Max(due, _lastDue);
            _messages.Enqueue(message.ToArray(), (_lastDue, _order++));
        }

        public bool TryTake(out ReadOnlySpan<byte> message)
        {
            message = default;
            if (!_messages.TryPeek(out var next, out var order) || order.Due > network.Now)
                return false;
            _messages.Dequeue();
            message = next;
            return true;
        }
    }
}
