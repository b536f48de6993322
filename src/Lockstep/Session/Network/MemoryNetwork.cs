namespace Thornmaw.Lockstep;

/// <summary>How messages travel: every one takes the delay and up to the jitter more.</summary>
/// <param name="BytesPerSecond">What doesn't fit waits its turn, and is lost once a second's worth does; 0 for a line that is wide enough.</param>
public readonly record struct LinkQuality(TimeSpan Delay, TimeSpan Jitter, int LostPercent, bool MayOvertake, int BytesPerSecond = 0);

/// <summary>A session server and its connections inside one process, as slow and lossy as one wants them.</summary>
public sealed class MemoryNetwork
{
    private readonly TimeProvider _time;
    private readonly Dictionary<int, Link> _links = [];
    private RngSession _random;

    public MemoryNetwork(IReadOnlyList<int> actors, SessionServerSettings settings, LinkQuality quality = default, int seed = 0)
    {
        _time = settings.Time;
        _random = RngSession.FromSeed(seed);
        Quality = quality;
        Server = new(actors, (actor, message) => _links.GetValueOrDefault(actor)?.Down.Add(message, Quality), settings);
    }

    public SessionServer Server { get; }
    public LinkQuality Quality { get; set; }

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
        public MemoryLane Up { get; } = new(network._time, network._random.Next(0, int.MaxValue));
        public MemoryLane Down { get; } = new(network._time, network._random.Next(0, int.MaxValue));

        public void Send(ReadOnlySpan<byte> message) => Up.Add(message, network.Quality);
        public bool TryReceive(out ReadOnlySpan<byte> message) => Down.TryTake(out message);
    }
}
