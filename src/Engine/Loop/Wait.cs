namespace Thornmaw.Engine;

/// <summary>
/// What a routine can yield: it goes on in the first frame in which <see cref="IsOver"/> holds. A plain null waits for
/// the next frame; scene loads, web requests and other routines are waits too.
/// </summary>
public abstract class Wait
{
    public abstract bool IsOver { get; }

    /// <summary>Scaled seconds; 0 is the next frame.</summary>
    public static Wait Seconds(float seconds) => new Until(seconds, real: false);

    public static Wait RealSeconds(float seconds) => new Until(seconds, real: true);

    /// <summary>Goes on at the end of this frame, after layout.</summary>
    public static Wait EndOfFrame { get; } = new FrameEnd();

    private sealed class Until(float seconds, bool real) : Wait
    {
        private readonly double _end = (real ? Clock.UnscaledNow : Clock.Now) + seconds;

        public override bool IsOver => (real ? Clock.UnscaledNow : Clock.Now) >= _end;
    }

    internal sealed class FrameEnd : Wait
    {
        public override bool IsOver => true;
    }
}
