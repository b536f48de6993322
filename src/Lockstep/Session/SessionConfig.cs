namespace Thornmaw.Lockstep;

/// <summary>Where the input of a session comes from.</summary>
public enum GameMode
{
    Multiplayer = 0,
    Local = 1,
    Replay = 2,
}

/// <summary>
/// Who takes part, fixed when the match starts: the same table on every machine, whoever leaves or joins the room later.
/// </summary>
public sealed class SessionConfig
{
    public GameMode Mode { get; init; }

    /// <summary>For each player index the number of its member in the relay room; 0 or less where no human plays.</summary>
    public required int[] Actors { get; init; }

    /// <summary>This machine's number in the relay room. One that isn't in the table only watches.</summary>
    public int LocalActor { get; init; }

    /// <summary>The recorded input, for replays.</summary>
    public IReplayProvider? Replay { get; init; }
}

/// <summary>How a session runs. All machines of a match need the same tick rate.</summary>
public sealed class SessionSettings
{
    public int TicksPerSecond { get; init; } = 60;

    /// <summary>
    /// How many ticks pass before an input takes effect. This hides that much of the network's delay, at the price of a
    /// slower response to the player's own input. A player who is alone with bots has no such delay.
    /// </summary>
    public int InputDelay { get; init; } = 2;

    /// <summary>How many ticks may be predicted beyond the last verified one.</summary>
    public int RollbackWindow { get; init; } = 60;

    /// <summary>Every so many ticks the machines compare their state.</summary>
    public int ChecksumInterval { get; init; } = 30;

    /// <summary>How long one update may simulate while it is behind; the rest waits for the next one.</summary>
    public TimeSpan CatchUpBudget { get; init; } = TimeSpan.FromMilliseconds(12);

    /// <summary>The same while the session is seconds behind, as after a rejoin, when there is nothing to play or see.</summary>
    public TimeSpan FarBehindBudget { get; init; } = TimeSpan.FromMilliseconds(250);

    public TimeProvider Time { get; init; } = TimeProvider.System;

    internal long TickLength => TimeSpan.TicksPerSecond / TicksPerSecond;
}
