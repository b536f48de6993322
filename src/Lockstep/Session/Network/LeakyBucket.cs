namespace Thornmaw.Lockstep;

/// <summary>Counts what somebody has used up lately. The level sinks steadily; the caller decides how high it may be.</summary>
public sealed class LeakyBucket(long perSecond)
{
    private long _emptyAt = long.MinValue;

    /// <param name="now">On any clock that counts the ticks of a <see cref="TimeSpan"/>.</param>
    public void Add(long amount, long now) => _emptyAt = long.Max(_emptyAt, now) + amount * TimeSpan.TicksPerSecond / perSecond;

    public long Level(long now) => _emptyAt <= now ? 0 : (_emptyAt - now) * perSecond / TimeSpan.TicksPerSecond;
}
