namespace Thornmaw.Lockstep.Tests.Session;

/// <summary>A clock that stands still until a test moves it.</summary>
internal sealed class ManualTime : TimeProvider
{
    private long _now;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => _now;
    public void Pass(TimeSpan time) => _now += time.Ticks;
}
