namespace Thornmaw.Engine;

/// <summary>A piece of sound in memory: stereo samples, left and right by turns. They come from -1 to 1, and are kept in 16 bits.</summary>
public sealed class AudioClip : DataAsset
{
    public const int SampleRate = 44_100;

    /// <summary>The stored sample that stands for 1.</summary>
    public const float FullScale = 32768;

    private Task<ReadOnlyMemory<short>> _samples;

    public AudioClip(string name, float[] samples) : this(name, Pack(samples))
    {
    }

    internal AudioClip(string name, ReadOnlyMemory<short> samples) => (Name, FrameCount, _samples) = (name, samples.Length / 2, Task.FromResult(samples));

    /// <summary>A long clip is computed on another thread. Until it is ready, it plays as silence.</summary>
    public AudioClip(string name, int frameCount, Func<float[]> compute)
    {
        Name = name;
        FrameCount = frameCount;
        _samples = Task.Run(() => Pack(compute()));
    }

    /// <summary>Another asset with the same samples.</summary>
    internal AudioClip(AudioClip original) => (Name, FrameCount, _samples) = (original.Name, original.FrameCount, original._samples);

    /// <summary>Number of sample frames: a left and a right sample each.</summary>
    public int FrameCount { get; }

    /// <summary>Seconds at normal pitch.</summary>
    public float Length => FrameCount / (float)SampleRate;

    public bool IsReady => _samples.IsCompletedSuccessfully;

    /// <summary>Waits for a clip that is still being computed.</summary>
    public ReadOnlySpan<short> Samples => _samples.GetAwaiter().GetResult().Span;

    /// <summary>Moves the samples to other memory before they are played, as soon as they are computed.</summary>
    internal void Move(Func<ReadOnlyMemory<short>, ReadOnlyMemory<short>> move) => _samples = _samples.ContinueWith(
        computed => move(computed.GetAwaiter().GetResult()), CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);

    private static ReadOnlyMemory<short> Pack(float[] samples)
    {
        var packed = new short[samples.Length];
        for (var i = 0; i < samples.Length; i++)
            packed[i] = (short)Math.Clamp(MathF.Round(samples[i] * FullScale), short.MinValue, short.MaxValue);
        return packed;
    }
}
