namespace Thornmaw.Lockstep;

/// <summary>
/// Angles as fractions of a turn, in integers only. The polynomials are fitted through Chebyshev points; their error
/// stays some thousand times below the last bit of <see cref="FP"/>.
/// </summary>
internal static class Trigonometry
{
    /// <summary><see cref="ArcTurn"/> counts a whole turn as 2 to the power of this.</summary>
    public const int TurnBits = 33;

    private const long One31 = 1L << 31;
    private const int FineBits = 30;

    public static long Sine(long radians) => Round(FineSine(radians), FineBits - FP.FractionalBits);
    public static long Cosine(long radians) => Round(FineCosine(radians), FineBits - FP.FractionalBits);

    /// <summary>With 30 fractional bits, for geometry that multiplies it by long distances.</summary>
    public static long FineSine(long radians) => SineOfPhase(Phase(radians));

    public static long FineCosine(long radians) => SineOfPhase(Phase(radians) + (1UL << 62));

    /// <summary>The direction of (x, y), from -half a turn (excluded) to half a turn; 0 for the zero vector.</summary>
    public static long ArcTurn(long y, long x)
    {
        var width = Magnitude(x);
        var height = Magnitude(y);
        var larger = width > height ? width : height;
        if (larger == 0)
            return 0;
        var smaller = width > height ? height : width;

        var excess = 32 - System.Numerics.BitOperations.LeadingZeroCount(larger);
        if (excess > 0)
        {
            larger >>= excess;
            smaller >>= excess;
        }
        var ratio = (long)((smaller << 31) / larger);
        var square = (ratio * ratio) >> 31;
        var sum = 3781871L;
        sum = -21506671 + ((sum * square) >> 31);
        sum = 57607633 + ((sum * square) >> 31);
        sum = -101944940 + ((sum * square) >> 31);
        sum = 145166989 + ((sum * square) >> 31);
        sum = -194102431 + ((sum * square) >> 31);
        sum = 273314990 + ((sum * square) >> 31);
        sum = -455706128 + ((sum * square) >> 31);
        sum = 1367130526 + ((sum * square) >> 31);
        // The exact diagonal, so that equal components give an eighth of a turn to the bit.
        var turn = ratio == One31 ? 1L << (TurnBits - 3) : (sum * ratio) >> 31;

        if (height > width)
            turn = (1L << (TurnBits - 2)) - turn;
        if (x < 0)
            turn = (1L << (TurnBits - 1)) - turn;
        return y < 0 ? -turn : turn;
    }

    public static FP TurnToRadians(long turn) => FP.FromRaw(Round(turn * 843314857 >> 11, TurnBits));

    public static FP TurnToDegrees(long turn) => FP.FromRaw(Round(turn * (360L << FP.FractionalBits), TurnBits));

    /// <summary>Halves go away from zero, so that opposite angles keep opposite results.</summary>
    private static long Round(long value, int bits) =>
        value < 0 ? -((-value + (1L << (bits - 1))) >> bits) : (value + (1L << (bits - 1))) >> bits;

    /// <summary>The angle's fraction of a turn in 64 bits, exact also after a million turns.</summary>
    private static ulong Phase(long radians)
    {
        // 2^112 ÷ 2π, in two parts.
        const ulong high = 0x28be60db9391, low = 0x054a7f09d5f47d4d;
        var size = Magnitude(radians);
        var phase = size * high + Wide.MultiplyHigh(size, low);
        return radians < 0 ? 0 - phase : phase;
    }

    private static long SineOfPhase(ulong phase)
    {
        var inQuarter = (long)((phase << 2) >> 33);
        if ((phase & (1UL << 62)) != 0)
            inQuarter = One31 - inQuarter;
        var square = (inQuarter * inQuarter) >> 31;
        var sum = 162856L;
        sum = -5018824 + ((sum * square) >> 31);
        sum = 85566398 + ((sum * square) >> 31);
        sum = -693598305 + ((sum * square) >> 31);
        sum = 1686629706 + ((sum * square) >> 31);
        var sine = (sum * inQuarter) >> 31;
        return (long)phase < 0 ? -sine : sine;
    }

    private static ulong Magnitude(long value) => value < 0 ? 0 - (ulong)value : (ulong)value;
}
