using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// The time of the drawn frames, for matches on this machine alone. Such a match pauses when the game does, and after a long
/// frame it continues where it was.
/// </summary>
public sealed class FrameTime : TimeProvider
{
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => (long)(Clock.Now * TimeSpan.TicksPerSecond);
}
