namespace Thornmaw.Services;

/// <summary>All lines from one address. They share what the server has for them, so that many lines get no more than one.</summary>
internal sealed class Household
{
    public int LineCount { get; set; }

    /// <summary>The lines that have something to ask.</summary>
    public FairQueue<Visitor> Turns { get; } = new();

    /// <summary>The last slow work done for the household; the next one waits for its end.</summary>
    public Task? SlowWork { get; set; }
}
