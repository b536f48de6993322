using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>A client's end of a slow line. Match input is lost and overtaken on it as datagrams are; all else is only late.</summary>
internal sealed class BadLine : IChannel
{
    private static readonly LinkQuality Datagrams = new(TimeSpan.FromMilliseconds(150), TimeSpan.FromMilliseconds(40), LostPercent: 5, MayOvertake: true);
    private static readonly LinkQuality Ordered = Datagrams with { LostPercent = 0, MayOvertake = false };

    private readonly IChannel _inner;
    private readonly Direction _up;
    private readonly Direction _down;

    public BadLine(IChannel inner, TimeProvider time, Random random)
    {
        _inner = inner;
        _up = new(new(time, random.Next()), new(time, random.Next()), inner.Send);
        _down = new(new(time, random.Next()), new(time, random.Next()), message => Received?.Invoke(message));
        inner.Received = _down.Add;
    }

    public Action<byte[]>? Received { get; set; }
    public Action? Closed { get => _inner.Closed; set => _inner.Closed = value; }

    public void Start() => _inner.Start();
    public void Send(byte[] message) => _up.Add(message);
    public void Close() => _inner.Close();

    /// <summary>Hands over what has arrived at either end.</summary>
    public void Carry()
    {
        _up.Carry();
        _down.Carry();
    }

    private sealed class Direction(MemoryLane ordered, MemoryLane datagrams, Action<byte[]> deliver)
    {
        public void Add(byte[] message)
        {
            if (IChannel.IsMatchInput(message))
                datagrams.Add(message, Datagrams);
            else
                ordered.Add(message, Ordered);
        }

        public void Carry()
        {
            while (ordered.TryTake(out var message) || datagrams.TryTake(out message))
                deliver(message.ToArray());
        }
    }
}
