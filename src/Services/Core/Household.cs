namespace Thornmaw.Services;

/// <summary>All lines from one network address. They share one place in the queue, so many lines gain nothing.</summary>
internal sealed class Household
{
    public int LineCount { get; set; }

    /// <summary>The lines that have something to ask.</summary>
    public FairQueue<Visitor> Turns { get; } = new();

    /// <summary>The last slow work done for the household; the next one waits for its end.</summary>
    public Task? SlowWork { get; set; }
}
