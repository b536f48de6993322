namespace Thornmaw.Lockstep;

/// <summary>Counts what somebody has used up lately: it runs out again at a steady pace. How high it may stand, its owner decides.</summary>
public sealed class LeakyBucket(long perSecond)
{
    private long _emptyAt = long.MinValue;

    /// <param name="now">On any clock that counts the ticks of a <see cref="TimeSpan"/>.</param>
    public void Add(long amount, long now) => _emptyAt = long.Max(_emptyAt, now) + amount * TimeSpan.TicksPerSecond / perSecond;

    public long Level(long now) => _emptyAt <= now ? 0 : (_emptyAt - now) * perSecond / TimeSpan.TicksPerSecond;
}
