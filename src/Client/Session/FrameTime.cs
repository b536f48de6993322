using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// The time of the drawn frames, for matches on this machine alone: after a hitch they go on from where they were.
/// </summary>
public sealed class FrameTime : TimeProvider
{
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => (long)(Clock.UnscaledNow * TimeSpan.TicksPerSecond);
}
