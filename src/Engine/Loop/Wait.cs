namespace Thornmaw.Engine;

/// <summary>
/// What a routine can yield: it goes on in the first frame in which <see cref="IsOver"/> holds. A plain null waits for
/// the next frame; scene loads, web requests and other routines are waits too.
/// </summary>
public abstract class Wait
{
    public abstract bool IsOver { get; }

    /// <summary>Scaled seconds; 0 is the next frame. The same object may be yielded again and again.</summary>
    public static Wait Seconds(float seconds) => new Delay(seconds, real: false);

    /// <summary>Seconds that pass also while the game's clock is slowed or stopped.</summary>
    public static Wait RealSeconds(float seconds) => new Delay(seconds, real: true);

    /// <summary>Goes on at the end of this frame, after layout.</summary>
    public static Wait EndOfFrame { get; } = new FrameEnd();

    /// <summary>Goes on as soon as the condition holds; it is asked once a frame.</summary>
    public static Wait Until(Func<bool> condition) => new Condition(condition);

    /// <summary>The time at which a wait that begins now will end. Only delays have one.</summary>
    internal virtual double Begin() => 0;

    internal virtual bool IsOverSince(double end) => IsOver;

    // The end is kept by the routine, so that one delay can serve many routines.
    private sealed class Delay(float seconds, bool real) : Wait
    {
        public override bool IsOver => false;

        private double Now => real ? Clock.UnscaledNow : Clock.Now;

        internal override double Begin() => Now + seconds;

        // Added frame times have rounding errors, which must not delay the end by a whole frame.
        internal override bool IsOverSince(double end) => Now >= end - 1e-5;
    }

    internal sealed class FrameEnd : Wait
    {
        public override bool IsOver => true;
    }

    private sealed class Condition(Func<bool> condition) : Wait
    {
        public override bool IsOver => condition();
    }
}
