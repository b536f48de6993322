using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>How loud ears find a stereo recording, in LUFS: K-weighted, in moments of 400 ms, of which silent ones don't count.</summary>
internal sealed class Loudness
{
    private const int StepsPerSecond = 10;
    private const int StepsPerMoment = 4;
    private const double Silence = -70;

    // What the head does to sound, and what little the ear hears of the lows.
    private readonly Filter[] _heads = [Filter.HighShelf(1682, 4, 0.7072), Filter.HighShelf(1682, 4, 0.7072)];
    private readonly Filter[] _lows = [Filter.HighPass(38, 0.5003), Filter.HighPass(38, 0.5003)];
    private readonly List<double> _steps = [];
    private double _sum;
    private int _count;

    /// <summary>The loudest moment.</summary>
    public double Peak => ToDecibels(Moments().DefaultIfEmpty().Max());

    /// <summary>All moments but those that are far below the others.</summary>
    public double Whole
    {
        get
        {
            var heard = Moments().Where(static power => ToDecibels(power) > Silence).ToArray();
            var gate = ToDecibels(heard.DefaultIfEmpty().Average()) - 10;
            return ToDecibels(heard.Where(power => ToDecibels(power) > gate).DefaultIfEmpty().Average());
        }
    }

    public void Add(ReadOnlySpan<float> block)
    {
        for (var i = 0; i < block.Length; i++)
        {
            var weighted = _lows[i & 1].Next(_heads[i & 1].Next(block[i]));
            _sum += weighted * weighted;
            if (++_count < AudioClip.SampleRate / StepsPerSecond * 2)
                continue;
            _steps.Add(_sum / (_count / 2));
            (_sum, _count) = (0, 0);
        }
    }

    private static double ToDecibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    private IEnumerable<double> Moments()
    {
        for (var i = StepsPerMoment; i <= _steps.Count; i++)
            yield return _steps[(i - StepsPerMoment)..i].Average();
    }

    /// <summary>Two poles and two zeros.</summary>
    private sealed class Filter(double b0, double b1, double b2, double a1, double a2)
    {
        private double _first, _second;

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

        public double Next(double sample)
        {
            var result = b0 * sample + _first;
            _first = b1 * sample - a1 * result + _second;
            _second = b2 * sample - a2 * result;
            return result;
        }
    }
}
