using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>The perceived loudness of a stereo recording in LUFS: K-weighted, in blocks of 400 ms, without silent ones.</summary>
internal sealed class Loudness
{
    private const int StepsPerSecond = 10;
    private const int StepsPerMoment = 4;
    private const double Silence = -70;

    // K-weighting imitates how the head and the ear change a sound. Each channel has its own row of filters.
    private readonly Filter[][] _ears = [Ear(), Ear()];
    private readonly Filter[][] _bass = [Filter.Bass(), Filter.Bass()];
    private readonly List<double> _steps = [];
    private double _sum, _energy, _bassEnergy;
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

    /// <summary>The bass's share of the energy.</summary>
    public double BassShare => _bassEnergy / Math.Max(_energy, 1e-12);

    public static Loudness Of(AudioClip clip)
    {
        var loudness = new Loudness();
        // Padded with silence, so that even a very short sound fills a whole block.
        var samples = new float[clip.Samples.Length + AudioClip.SampleRate];
        for (var i = 0; i < clip.Samples.Length; i++)
            samples[i] = clip.Samples[i] / AudioClip.FullScale;
        loudness.Add(samples);
        return loudness;
    }

    public void Add(ReadOnlySpan<float> block)
    {
        for (var i = 0; i < block.Length; i++)
        {
            var (weighted, bass) = (Filter.Run(_ears[i & 1], block[i]), Filter.Run(_bass[i & 1], block[i]));
            _sum += weighted * weighted;
            _energy += block[i] * block[i];
            _bassEnergy += bass * bass;
            if (++_count < AudioClip.SampleRate / StepsPerSecond * 2)
                continue;
            _steps.Add(_sum / (_count / 2));
            (_sum, _count) = (0, 0);
        }
    }

    public override string ToString() => $"{Whole,6:0.0} LUFS   loudest moment {Peak,6:0.0}   below {Filter.BassHertz} Hz {100 * BassShare,3:0} %";

    private static Filter[] Ear() => [Filter.HighShelf(1682, 4, 0.7072), Filter.HighPass(38, 0.5003)];

    private static double ToDecibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    private IEnumerable<double> Moments()
    {
        for (var i = StepsPerMoment; i <= _steps.Count; i++)
            yield return _steps[(i - StepsPerMoment)..i].Average();
    }
}
