namespace Thornmaw.Services;

/// <summary>Which season runs, and in which week. A season begins when a server starts with it for the first time.</summary>
internal sealed class SeasonCalendar
{
    private readonly TimeProvider _time;
    private readonly DateTimeOffset _start;

    public SeasonCalendar(Store store, ServerContent content, TimeProvider time)
    {
        (_time, Season) = (time, content.Number("SeasonId", 1));
        var now = time.GetUtcNow().ToUnixTimeSeconds();
        store.Write("INSERT OR IGNORE INTO seasons VALUES (@1, @2)", Season, now);
        // A clock that was ahead when the season began must not hold it in its first week.
        store.Write("UPDATE seasons SET start = @2 WHERE season = @1 AND start > @2", Season, now);
        _start = DateTimeOffset.FromUnixTimeSeconds(store.ReadNumber("SELECT start FROM seasons WHERE season = @1", Season));
    }

    public int Season { get; }

    /// <summary>From 1. It goes on after the last one with challenges, which stay open until another season begins.</summary>
    public int Week => Math.Max(1, (int)((_time.GetUtcNow() - _start).TotalDays / 7) + 1);
}
