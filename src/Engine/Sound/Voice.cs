namespace Thornmaw.Engine;

/// <summary>One clip being played. Written by the game thread, read by the thread that feeds the loudspeaker.</summary>
internal sealed class Voice
{
    private AudioClip _clip = null!;
    private float _left, _right, _leftGoal, _rightGoal;
    private double _step;
    private double _delay;
    private bool _aimed, _isLastBlock;
    private volatile bool _over;

    public AudioSource Source { get; private set; } = null!;

    public float Volume { get; private set; }

    public bool Loops { get; private set; }

    /// <summary>Sample frames of the clip that have been played.</summary>
    public double Position { get; private set; }

    public bool IsOver => _over;

    public bool IsSounding => !_over && Position > 0 && _clip.IsReady;

    /// <summary>It was stopped, and is only there for its last moment.</summary>
    public bool IsFading => _isLastBlock;

    public void Begin(AudioSource source, AudioClip clip, float volume, float delay, bool loop)
    {
        Source = source;
        (_clip, Volume, Loops, _over, _aimed, Position) = (clip, volume, loop, clip.FrameCount == 0, false, 0);
        _delay = delay * AudioClip.SampleRate;
    }

    public void Aim(float left, float right, float pitch)
    {
        (_leftGoal, _rightGoal, _step) = (left, right, Math.Max(pitch, 0.01f));
        if (!_aimed)
            (_left, _right, _aimed) = (left, right, true);
    }

    public void End() => _over = true;

    /// <summary>A copy that falls silent within the next block: a sound that just stopped would click.</summary>
    public Voice FadeOut()
    {
        var copy = (Voice)MemberwiseClone();
        (copy._leftGoal, copy._rightGoal, copy._isLastBlock) = (0, 0, true);
        return copy;
    }

    /// <summary>Lets time pass without a sound.</summary>
    public void Skip(double moments)
    {
        var waited = Math.Min(_delay, moments);
        _delay -= waited;
        Move((moments - waited) * _step);
    }

    /// <summary>Adds the voice to a stereo block. Volumes glide over the block, or each change would click.</summary>
    public void Mix(Span<float> block)
    {
        var moments = block.Length / 2;
        if (!_clip.IsReady)
            return;
        var start = (int)Math.Min(_delay, moments);
        _delay -= start;
        var samples = _clip.Samples;
        var last = _clip.FrameCount - 1;
        var (leftStep, rightStep) = ((_leftGoal - _left) / moments, (_rightGoal - _right) / moments);
        for (var i = start; i < moments && !_over; i++)
        {
            var at = (int)Position;
            var next = at < last ? at + 1 : Loops ? 0 : last;
            var part = (float)(Position - at);
            _left += leftStep;
            _right += rightStep;
            block[i * 2] += (samples[at * 2] + (samples[next * 2] - samples[at * 2]) * part) * _left / AudioClip.FullScale;
            block[i * 2 + 1] += (samples[at * 2 + 1] + (samples[next * 2 + 1] - samples[at * 2 + 1]) * part) * _right / AudioClip.FullScale;
            Move(_step);
        }
        (_left, _right) = (_leftGoal, _rightGoal);
        _over |= _isLastBlock;
    }

    /// <summary>For those who would lose what they don't wait for.</summary>
    public void WaitForSamples() => _ = _clip.Samples;

    /// <summary>Adds the samples just played, after volume and panning.</summary>
    public void AddRecent(Span<float> samples, int channel)
    {
        if (_over || !_clip.IsReady)
            return;
        var clip = _clip.Samples;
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
        if (Position < _clip.FrameCount)
            return;
        if (Loops)
            Position %= _clip.FrameCount;
        else
            (Position, _over) = (_clip.FrameCount - 1, true);
    }
}
