namespace Thornmaw.Lockstep;

/// <summary>One direction of a link inside the process, on which messages are delayed, lost and overtaken as on a real one.</summary>
public sealed class MemoryLane(TimeProvider time, int seed)
{
    private readonly PriorityQueue<byte[], (long Due, int Order)> _messages = new();
    private readonly long _opened = time.GetTimestamp();
    private RngSession _random = RngSession.FromSeed(seed);
    private long _lastDue;
    private long _freeAt;
    private int _order;

    private long Now => time.GetElapsedTime(_opened).Ticks;

    public void Add(ReadOnlySpan<byte> message, LinkQuality quality)
    {
        if (_random.Next(0, 100) < quality.LostPercent)
            return;
        _freeAt = long.Max(_freeAt, Now);
        if (_freeAt - Now > TimeSpan.TicksPerSecond)
            return;
        if (quality.BytesPerSecond > 0)
            _freeAt += message.Length * TimeSpan.TicksPerSecond / quality.BytesPerSecond;
        var due = _freeAt + quality.Delay.Ticks + _random.Next(0, (int)quality.Jitter.Ticks);
        _lastDue = quality.MayOvertake ? due : long.Max(due, _lastDue);
        _messages.Enqueue(message.ToArray(), (_lastDue, _order++));
    }

    public bool TryTake(out ReadOnlySpan<byte> message)
    {
        message = default;
        if (!_messages.TryPeek(out var next, out var order) || order.Due > Now)
            return false;
        _messages.Dequeue();
        message = next;
        return true;
    }
}
