namespace Thornmaw.Services;

/// <summary>A clock that stands still until it is moved, so that a test or a tool decides how fast server and clients live.</summary>
public sealed class DrivenClock(DateTimeOffset? start = null) : TimeProvider
{
    private DateTimeOffset _start = start ?? new DateTimeOffset(2027, 1, 4, 12, 0, 0, TimeSpan.Zero);
    private long _ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => Interlocked.Read(ref _ticks);

    public override DateTimeOffset GetUtcNow() => _start.AddTicks(GetTimestamp());

    /// <summary>Changes the date, forwards or back, as somebody who sets the machine's clock. No time passes.</summary>
    public void SetBy(TimeSpan change) => _start += change;

    public void Advance(TimeSpan time) => Interlocked.Add(ref _ticks, time.Ticks);
}
