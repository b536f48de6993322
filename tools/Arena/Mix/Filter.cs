using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>A biquad filter: two poles and two zeros.</summary>
internal sealed class Filter(double b0, double b1, double b2, double a1, double a2)
{
    /// <summary>Small loudspeakers play next to nothing below this frequency.</summary>
    public const int BassHertz = 120;

    private double _first, _second;

    /// <summary>Filters that leave only the bass when they are applied one after the other.</summary>
    public static Filter[] Bass() => [LowPass(BassHertz, 0.5412), LowPass(BassHertz, 1.3066)];

    public static Filter HighShelf(double hertz, double decibels, double quality)
    {
        var (k, high) = (Math.Tan(Math.PI * hertz / AudioClip.SampleRate), Math.Pow(10, decibels / 20));
        var (middle, whole) = (Math.Pow(high, 0.4997), 1 + k / quality + k * k);
        return new((high + middle * k / quality + k * k) / whole, 2 * (k * k - high) / whole, (high - middle * k / quality + k * k) / whole,
            2 * (k * k - 1) / whole, (1 - k / quality + k * k) / whole);
    }

    public static Filter HighPass(double hertz, double quality)
    {
        var k = Math.Tan(Math.PI * hertz / AudioClip.SampleRate);
        var whole = 1 + k / quality + k * k;
        return new(1, -2, 1, 2 * (k * k - 1) / whole, (1 - k / quality + k * k) / whole);
    }

    public static Filter LowPass(double hertz, double quality)
    {
        var k = Math.Tan(Math.PI * hertz / AudioClip.SampleRate);
        var whole = 1 + k / quality + k * k;
        return new(k * k / whole, 2 * k * k / whole, k * k / whole, 2 * (k * k - 1) / whole, (1 - k / quality + k * k) / whole);
    }

    public static double Run(Filter[] row, double sample)
    {
        foreach (var filter in row)
            sample = filter.Next(sample);
        return sample;
    }

    public double Next(double sample)
    {
        var result = b0 * sample + _first;
        _first = b1 * sample - a1 * result + _second;
        _second = b2 * sample - a2 * result;
        return result;
    }
}
