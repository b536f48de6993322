namespace Thornmaw.Services;

/// <summary>Closes the ticks of some matches in time, on a thread of its own that sleeps while it has none.</summary>
internal sealed class MatchClock : IDisposable
{
    private readonly AutoResetEvent _changed = new(false);

    /// <summary>Replaced whole, by the server's thread only, so that the clock reads it without a lock.</summary>
    private volatile MatchExchange[] _matches = [];

    private volatile bool _isStopping;

    public MatchClock(bool isDriven)
    {
        if (!isDriven)
            new Thread(Run) { Name = "Match clock", IsBackground = true, Priority = ThreadPriority.AboveNormal }.Start();
    }

    public int MatchCount => _matches.Length;

    public void Add(MatchExchange match)
    {
        _matches = [.. _matches, match];
        _changed.Set();
    }

    public void Remove(MatchExchange match) => _matches = Array.FindAll(_matches, other => other != match);

    public void Update()
    {
        foreach (var match in _matches)
            match.Update();
    }

    public void Dispose()
    {
        _isStopping = true;
        _changed.Set();
    }

    private void Run()
    {
        while (!_isStopping)
        {
            if (MatchCount == 0)
                _changed.WaitOne();
            Update();
            Thread.Sleep(1);
        }
    }
}
