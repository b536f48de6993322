using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// The time of the drawn frames, for matches on this machine alone: they stand still when the game does, and after a hitch
/// they go on from where they were.
/// </summary>
public sealed class FrameTime : TimeProvider
{
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => (long)(Clock.Now * TimeSpan.TicksPerSecond);
}
