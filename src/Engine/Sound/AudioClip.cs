namespace Thornmaw.Engine;

/// <summary>A piece of sound in memory: stereo samples from -1 to 1, left and right by turns.</summary>
public sealed class AudioClip : DataAsset
{
    public const int SampleRate = 44_100;

    private readonly Task<float[]> _samples;

    public AudioClip(string name, float[] samples)
    {
        Name = name;
        FrameCount = samples.Length / 2;
        _samples = Task.FromResult(samples);
    }

    /// <summary>A long clip is computed on another thread; whoever plays it before it is ready hears silence.</summary>
    public AudioClip(string name, int frameCount, Func<float[]> compute)
    {
        Name = name;
        FrameCount = frameCount;
        _samples = Task.Run(compute);
    }

    /// <summary>Another asset with the same samples.</summary>
    internal AudioClip(AudioClip original) => (Name, FrameCount, _samples) = (original.Name, original.FrameCount, original._samples);

    /// <summary>Number of sample frames: a left and a right sample each.</summary>
    public int FrameCount { get; }

    /// <summary>Seconds at normal pitch.</summary>
    public float Length => FrameCount / (float)SampleRate;

    public bool IsReady => _samples.IsCompletedSuccessfully;

    /// <summary>Waits for a clip that is still being computed.</summary>
    public ReadOnlySpan<float> Samples => _samples.GetAwaiter().GetResult();
}
