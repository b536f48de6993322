namespace ZindleTools.Utilities;

/// <summary>
/// How much of the way is done at a time from 0 to 1. Back, Elastic and Bounce go on by their formula outside that range, and
/// Elastic sets out at 46 % of the way.
/// </summary>
internal static class EasingFactor
{
    private const float QuarterTurn = MathF.PI / 2;
    private const float BackingOffset = 1.70158f;
    private const float BounceAcceleration = 7.5625f;
    private const float ElasticStrongModifier = QuarterTurn / 0.3f;
    private const float ElasticWeakModifier = ElasticStrongModifier * 0.25f;

    // For each leap of Bounce: when it ends, when it is at its top, and the value there.
    private static readonly (float End, float Crest, float Offset)[] Leaps =
    [
        (1 / 2.75f, 0, 0),
        (2 / 2.75f, 1.5f / 2.75f, 0.75f),
        (2.5f / 2.75f, 2.25f / 2.75f, 0.9375f),
        (1, 2.625f / 2.75f, 0.984375f),
    ];

    public static float Clamp(float time) => Math.Clamp(time, 0, 1);

    public static float SmoothStep(float time)
    {
        var t = Clamp(time);
        return t * t * (3 - 2 * t);
    }

    public static float Spring(float time)
    {
        var t = Clamp(time);
        var swing = MathF.Sin(MathF.PI * t * (2.5f * t * t * t + 0.2f)) * MathF.Pow(1 - t, 2.2f);
        return (1 + 1.2f * (1 - t)) * (t + swing);
    }

    public static float Sine(float time) => MathF.Sin(Clamp(time) * QuarterTurn);

    public static float Cubic(float time)
    {
        var t = Clamp(time) - 1;
        return t * t * t + 1;
    }

    public static float Back(float time)
    {
        var t = time - 1;
        return t * t * (BackingOffset + t * (BackingOffset + 1)) + 1;
    }

    public static float Elastic(float time) =>
        1 + MathF.Pow(2, -10 * time) * MathF.Sin((time - ElasticWeakModifier) * ElasticStrongModifier);

    public static float Bounce(float time)
    {
        foreach (var (end, crest, offset) in Leaps)
            if (time < end)
                return BounceAcceleration * (time - crest) * (time - crest) + offset;
        return 1;
    }
}
