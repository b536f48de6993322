using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>A client's end of a bad connection: match input is lost and reordered like datagrams, the rest only late.</summary>
internal sealed class BadLine : IChannel
{
    /// <summary>Any line to another continent.</summary>
    public static readonly LinkQuality Usual = new(TimeSpan.FromMilliseconds(150), TimeSpan.FromMilliseconds(40), LostPercent: 5, MayOvertake: true);

    /// <summary>The worst connection on which the game must still be playable: 600 ms there and back, with gaps.</summary>
    public static readonly LinkQuality Worst = Usual with { Delay = TimeSpan.FromMilliseconds(280) };

    private static readonly TimeSpan BetweenGaps = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan Gap = TimeSpan.FromSeconds(2);

    private readonly IChannel _inner;
    private readonly TimeProvider _time;
    private readonly LinkQuality _quality;
    private readonly long _opened;
    private readonly Direction _up;
    private readonly Direction _down;

    public BadLine(IChannel inner, LinkQuality quality, TimeProvider time, Random random)
    {
        (_inner, _quality, _time, _opened) = (inner, quality, time, time.GetTimestamp());
        _up = new(this, random, inner.Send);
        _down = new(this, random, message => Received?.Invoke(message));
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

    /// <summary>How much longer the current gap lasts, in which nothing gets through.</summary>
    private TimeSpan RestOfGap()
    {
        var sinceGap = _time.GetElapsedTime(_opened).Ticks % (BetweenGaps + Gap).Ticks - BetweenGaps.Ticks;
        return _quality == Worst && sinceGap >= 0 ? Gap - TimeSpan.FromTicks(sinceGap) : TimeSpan.Zero;
    }

    private sealed class Direction(BadLine line, Random random, Action<byte[]> deliver)
    {
        private readonly MemoryLane _ordered = new(line._time, random.Next());
        private readonly MemoryLane _datagrams = new(line._time, random.Next());

        public void Add(byte[] message)
        {
            var gap = line.RestOfGap();
            if (!IChannel.IsMatchInput(message))
                _ordered.Add(message, line._quality with { Delay = line._quality.Delay + gap, LostPercent = 0, MayOvertake = false });
            else if (gap == TimeSpan.Zero)
                _datagrams.Add(message, line._quality);
        }

        public void Carry()
        {
            while (_ordered.TryTake(out var message) || _datagrams.TryTake(out message))
                deliver(message.ToArray());
        }
    }
}
