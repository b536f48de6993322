namespace Thornmaw.Lockstep;

/// <summary>
/// The random numbers of a match. The state lies in the frame, so that a tick simulated again draws the same ones.
/// </summary>
public struct RngSession
{
    private ulong _state;

    public static RngSession FromSeed(int seed) => new() { _state = (uint)seed };

    /// <summary>A number from min up to, but never, max; min if there is no such number. Always takes one draw.</summary>
    public FP Next(FP min, FP max) => FP.FromRaw(min.RawValue + Below(max.RawValue - min.RawValue));

    /// <summary>A whole number from min up to, but never, max; min if there is no such number. Always takes one draw.</summary>
    public int Next(int min, int max) => (int)(min + Below((long)max - min));

    private long Below(long range)
    {
        var drawn = Draw();
        return range <= 0 ? 0 : (long)Wide.MultiplyHigh(drawn, (ulong)range);
    }

    private ulong Draw()
    {
        // Steele, Lea and Flood's split-and-mix generator: every state is good, 0 included.
        var mixed = _state += 0x9E3779B97F4A7C15;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return mixed ^ (mixed >> 31);
    }
}
