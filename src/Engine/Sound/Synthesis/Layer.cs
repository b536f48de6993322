namespace Thornmaw.Engine;

internal enum Wave
{
    Sine,
    Triangle,
    Saw,
    Square,
    Noise,
}

/// <summary>One oscillator with its envelope and filters; a sound is a few of them on top of each other.</summary>
internal sealed class Layer
{
    /// <summary>Enough for wind that blows in a loop. A longer layer would take seconds to compute.</summary>
    private const int LongestSeconds = 60;

    private readonly Wave _wave;
    private readonly float _at, _attack, _hold, _decay, _volume, _side;
    private readonly (float From, float To) _pitch, _low, _high;
    private readonly float _vibrato, _vibratoRate, _ratio, _bell, _width;
    private readonly float _voices, _detune;

    public Layer(Wave wave, Settings settings)
    {
        _wave = wave;
        _at = settings.Number("at", 0);
        _attack = Math.Max(settings.Number("attack", 0.003f), 0.0005f);
        _hold = settings.Number("hold", 0);
        _decay = Math.Max(settings.Number("decay", 0.2f), 0.001f);
        _volume = settings.Number("volume", 0.5f);
        _side = Math.Clamp(settings.Number("side", 0), -1, 1);
        _pitch = settings.Range("pitch", 440);
        _low = settings.Range("low", 20_000);
        _high = settings.Range("high", 0);
        _vibrato = settings.Number("vibrato", 0);
        _vibratoRate = settings.Number("rate", 6);
        _ratio = settings.Number("ratio", 2);
        _bell = settings.Number("bell", 0);
        _width = Math.Clamp(settings.Number("width", 0.5f), 0.05f, 0.95f);
        _voices = Math.Clamp(settings.Number("voices", 1), 1, 7);
        _detune = settings.Number("detune", 0.12f);
        settings.End();
        if (Length > LongestSeconds)
            throw settings.Fault($"It would last {Length:0} seconds, and {LongestSeconds} are possible: times are in seconds, not in milliseconds.");
    }

    /// <summary>Seconds until the layer has died away.</summary>
    public float Length => _at + _attack + _hold + _decay * 5;

    /// <summary>
    /// Adds the layer to a stereo buffer. As an instrument it plays <paramref name="note"/> (in hertz) in place of its
    /// own pitch and holds it for <paramref name="held"/> seconds.
    /// </summary>
    public void AddTo(Span<float> stereo, double start, float volume, Chance chance, float? note = null, float held = 0)
    {
        const float step = 1f / AudioClip.SampleRate;
        var first = (int)((start + _at) * AudioClip.SampleRate);
        var hold = Math.Max(_hold, held - _attack);
        var count = Math.Min((int)((_attack + hold + _decay * 5) * AudioClip.SampleRate), stereo.Length / 2 - first);
        var attackEnd = (int)(_attack * AudioClip.SampleRate) + 1;
        var holdEnd = attackEnd + (int)(hold * AudioClip.SampleRate);
        var shift = note is null ? 1 : note.Value / _pitch.From;
        var voices = (int)_voices;
        Span<double> phases = stackalloc double[voices];
        for (var v = 0; v < voices; v++)
            phases[v] = voices == 1 ? 0 : chance.Next();
        double modulator = 0;
        float low = 0, lowBand = 0, high = 0;
        var gain = volume * _volume / MathF.Sqrt(voices);
        var (left, right) = (gain * MathF.Min(1, 1 - _side), gain * MathF.Min(1, 1 + _side));
        float pitch = 0, bend = 0, cut = 0, dull = 0;
        float envelope = 0;
        var fade = MathF.Exp(-step / _decay);
        for (var i = 0; i < count; i++)
        {
            // Sweeps and vibrato move slowly, so every sixteenth sample is often enough.
            if ((i & 15) == 0)
            {
                var time = i * step;
                var glide = Math.Min(time / (_attack + hold + _decay), 1);
                pitch = Sweep(_pitch, glide) * shift;
                if (_vibrato > 0)
                    pitch *= 1 + _vibrato * MathF.Sin(time * _vibratoRate * MathF.Tau);
                cut = 2 * MathF.Sin(MathF.PI * Math.Min(Sweep(_low, glide), 7000) * step);
                dull = Math.Min(1, MathF.Tau * Sweep(_high, glide) * step);
            }
            if (i < attackEnd)
                envelope = (float)i / attackEnd;
            else if (i < holdEnd)
                envelope = 1;
            else
                envelope *= fade;
            var level = count - i < 64 ? envelope * (count - i) / 64 : envelope;

            if (_bell > 0)
            {
                modulator = (modulator + pitch * _ratio * step) % 1;
                bend = _bell * envelope * Sine((float)modulator);
            }
            float sample = 0;
            for (var v = 0; v < voices; v++)
            {
                var advance = pitch * (1 + _detune * 0.06f * (v - (voices - 1) / 2f)) * step;
                phases[v] += advance;
                if (phases[v] >= 1)
                    phases[v] -= Math.Floor(phases[v]);
                sample += Shape((float)phases[v], advance, bend, chance);
            }

            // A state-variable filter for what is too bright, one pole for what is too deep.
            if (_low.From < 20_000)
            {
                lowBand += cut * (sample - low - lowBand * 1.1f);
                low += cut * lowBand;
                sample = low;
            }
            if (_high.From > 0)
            {
                high += (sample - high) * dull;
                sample -= high;
            }
            stereo[(first + i) * 2] += sample * level * left;
            stereo[(first + i) * 2 + 1] += sample * level * right;
        }
    }

    private float Shape(float phase, float step, float bend, Chance chance) => _wave switch
    {
        Wave.Sine => Sine(phase + bend),
        Wave.Triangle => 1 - 4 * MathF.Abs(phase - 0.5f),
        Wave.Saw => 2 * phase - 1 - Round(phase, step),
        // Centred on zero whatever its width, or every note would begin and end with a thump.
        Wave.Square => 2 * (phase < _width ? 1 - _width : -_width) + Round(phase, step) - Round((phase + 1 - _width) % 1, step),
        _ => chance.Next() * 2 - 1,
    };

    // The sine of a full turn (0 to 1) by a corrected parabola: accurate to a thousandth, and much faster than the exact one.
    private static float Sine(float turn)
    {
        var x = turn - MathF.Floor(turn + 0.5f);
        var y = 8 * x - 16 * x * MathF.Abs(x);
        return y + 0.225f * (y * MathF.Abs(y) - y);
    }

    // Smooths a jump of the wave over the samples next to it. A sharp jump would be heard as a whistle.
    private static float Round(float phase, float step)
    {
        if (phase < step)
        {
            var t = phase / step;
            return t + t - t * t - 1;
        }
        if (phase > 1 - step)
        {
            var t = (phase - 1) / step;
            return t * t + t + t + 1;
        }
        return 0;
    }

    private static float Sweep((float From, float To) range, float t) =>
        range.From == range.To || range.From <= 0 || range.To <= 0 ? range.From : range.From * MathF.Pow(range.To / range.From, t);
}
