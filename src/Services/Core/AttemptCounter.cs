namespace Thornmaw.Services;

/// <summary>Counts how often something was tried within a period, whichever lines the attempts came from.</summary>
internal sealed class AttemptCounter(TimeProvider time, int limit, TimeSpan period)
{
    private readonly Dictionary<string, int> _counts = [];
    private readonly Queue<(string Key, long Time)> _attempts = new();

    public bool IsSpent(string key)
    {
        while (_attempts.TryPeek(out var oldest) && time.GetElapsedTime(oldest.Time) >= period)
        {
            _attempts.Dequeue();
            if (--_counts[oldest.Key] == 0)
                _counts.Remove(oldest.Key);
        }
        return _counts.GetValueOrDefault(key) >= limit;
    }

    public void Count(string key)
    {
        _counts[key] = _counts.GetValueOrDefault(key) + 1;
        _attempts.Enqueue((key, time.GetTimestamp()));
    }
}
