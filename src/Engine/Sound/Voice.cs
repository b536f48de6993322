namespace Thornmaw.Engine;

/// <summary>One clip being played. Written by the game thread, read by the thread that feeds the loudspeaker.</summary>
internal sealed class Voice
{
    // A volume approaches its goal by this fraction with each sample. A sudden change would click.
    private const float Glide = 0.005f;

    private const float FaintestVolume = 0.0005f;

    private float _left, _right, _leftGoal, _rightGoal;
    private double _step;
    private double _delay;
    private bool _aimed;
    private volatile bool _over;

    public AudioSource Source { get; private set; } = null!;

    public AudioClip Clip { get; private set; } = null!;

    public float Volume { get; private set; }

    public bool Loops { get; private set; }

    /// <summary>Sample frames of the clip that have been played.</summary>
    public double Position { get; private set; }

    public bool IsOver => _over;

    public bool IsSounding => !_over && Position > 0 && Clip.IsReady;

    /// <summary>The sound was stopped, and is only fading out.</summary>
    public bool IsFading { get; private set; }

    private bool IsSilent => MathF.Max(MathF.Max(_left, _right), MathF.Max(_leftGoal, _rightGoal)) < FaintestVolume;

    public void Begin(AudioSource source, AudioClip clip, float volume, float delay, bool loop)
    {
        Source = source;
        (Clip, Volume, Loops, _over, _aimed, Position) = (clip, volume, loop, clip.FrameCount == 0, false, 0);
        _delay = delay * AudioClip.SampleRate;
    }

    public void Aim(float left, float right, float pitch)
    {
        (_leftGoal, _rightGoal, _step) = (left, right, Math.Max(pitch, 0.01f));
        if (!_aimed)
            (_left, _right, _aimed) = (left, right, true);
    }

    public void End() => _over = true;

    /// <summary>A copy that falls silent: a sound that just stopped would click.</summary>
    public Voice FadeOut()
    {
        var copy = (Voice)MemberwiseClone();
        (copy._leftGoal, copy._rightGoal, copy.IsFading) = (0, 0, true);
        return copy;
    }

    /// <summary>Advances the voice without making a sound.</summary>
    public void Skip(double moments)
    {
        var waited = Math.Min(_delay, moments);
        _delay -= waited;
        Move((moments - waited) * _step);
    }

    /// <summary>Adds the voice to a stereo block.</summary>
    public void Mix(Span<float> block)
    {
        if (!Clip.IsReady)
            return;
        var moments = block.Length / 2;
        if (IsSilent)
        {
            Skip(moments);
            _over |= IsFading;
            return;
        }
        var start = (int)Math.Min(_delay, moments);
        _delay -= start;
        var samples = Clip.Samples;
        var last = Clip.FrameCount - 1;
        for (var i = start; i < moments && !_over; i++)
        {
            var at = (int)Position;
            var next = at < last ? at + 1 : Loops ? 0 : last;
            var part = (float)(Position - at);
            _left += (_leftGoal - _left) * Glide;
            _right += (_rightGoal - _right) * Glide;
            block[i * 2] += (samples[at * 2] + (samples[next * 2] - samples[at * 2]) * part) * _left / AudioClip.FullScale;
            block[i * 2 + 1] += (samples[at * 2 + 1] + (samples[next * 2 + 1] - samples[at * 2 + 1]) * part) * _right / AudioClip.FullScale;
            Move(_step);
        }
    }

    /// <summary>Waits for a clip that is still being computed, so that a recording doesn't miss its beginning.</summary>
    public void WaitForSamples() => _ = Clip.Samples;

    /// <summary>Adds the samples just played, after volume and panning.</summary>
    public void AddRecent(Span<float> samples, int channel)
    {
        if (_over || !Clip.IsReady)
            return;
        var clip = Clip.Samples;
        var gain = (channel == 0 ? _left : _right) / AudioClip.FullScale;
        for (var i = 0; i < samples.Length; i++)
        {
            var at = (int)Position - samples.Length + i;
            if (at >= 0)
                samples[i] += clip[at * 2 + channel] * gain;
        }
    }

    private void Move(double moments)
    {
        Position += moments;
        if (Position < Clip.FrameCount)
            return;
        if (Loops)
            Position %= Clip.FrameCount;
        else
            (Position, _over) = (Clip.FrameCount - 1, true);
    }
}
