namespace Thornmaw.Engine;

/// <summary>What one sound adds to a stereo block of the mix.</summary>
public delegate void SoundHeard(AudioSource source, AudioClip clip, ReadOnlySpan<float> samples);

/// <summary>
/// Mixes all sounds that play. The sound device, where there is one, fetches the mix with <see cref="Render(Span{float})"/> on
/// its own thread; without one, sounds advance in silence, so that waiting for the end of one takes just as long.
/// </summary>
public static class SoundStage
{
    private const int MaxVoices = 64;

    /// <summary>A mix that would be louder than this is turned down as a whole.</summary>
    private const float LoudestPeak = 0.95f;

    // The gain approaches its goal by this fraction with each sample: down within a millisecond, up within half a second.
    private const float Attack = 0.04f;
    private const float Release = 0.00005f;

    private static readonly Lock Gate = new();
    private static readonly List<Voice> Playing = [];
    private static readonly Stack<Voice> Spare = new();
    private static readonly List<AudioSource> Sources = [];
    private static readonly List<AudioMixer> Mixers = [];
    private static float _gain = 1;

    /// <summary>Set by the program that feeds a loudspeaker.</summary>
    public static bool HasLoudspeaker { get; set; }

    /// <summary>Number of voices that sound.</summary>
    public static int VoiceCount => Playing.Count;

    /// <summary>The last block was turned down as a whole.</summary>
    public static bool IsLimiting => _gain < 0.99f;

    /// <summary>Fills a stereo block with the mix.</summary>
    public static void Render(Span<float> block)
    {
        block.Clear();
        lock (Gate)
        {
            foreach (var voice in Playing)
                voice.Mix(block);
            Playing.RemoveAll(static voice => voice.IsOver);
        }
        Master(block);
    }

    /// <summary>For recordings: also waits for clips that are still being computed, and tells what each sound adds.</summary>
    public static void Render(Span<float> block, SoundHeard hear)
    {
        block.Clear();
        var own = new float[block.Length];
        lock (Gate)
        {
            foreach (var voice in Playing)
            {
                Array.Clear(own);
                voice.WaitForSamples();
                voice.Mix(own);
                hear(voice.Source, voice.Clip, own);
                for (var i = 0; i < own.Length; i++)
                    block[i] += own[i];
            }
            Playing.RemoveAll(static voice => voice.IsOver);
        }
        Master(block);
    }

    internal static void Step(float seconds)
    {
        foreach (var mixer in Mixers)
            mixer.Step(seconds);
        lock (Gate)
        {
            foreach (var source in Sources)
                source.Publish();
            if (HasLoudspeaker)
                return;
            foreach (var voice in Playing)
                voice.Skip(seconds * AudioClip.SampleRate);
            Playing.RemoveAll(static voice => voice.IsOver);
        }
    }

    internal static void Reset()
    {
        lock (Gate)
        {
            foreach (var voice in Playing)
                voice.End();
            Playing.Clear();
        }
        Sources.Clear();
        _gain = 1;
    }

    internal static void Add(AudioMixer mixer) => Mixers.Add(mixer);

    internal static void Add(AudioSource source) => Sources.Add(source);

    internal static void Remove(AudioSource source) => Sources.Remove(source);

    /// <summary>A voice that isn't heard before <see cref="Start"/>.</summary>
    internal static Voice TakeVoice() => Spare.TryPop(out var spare) ? spare : new Voice();

    internal static void Start(Voice voice)
    {
        lock (Gate)
        {
            // With too many sounds, the oldest effect stops, which nobody misses in a fight. Music loops, and goes on.
            var oldest = Playing.Count < MaxVoices ? -1 : Playing.FindIndex(static playing => !playing.Loops && !playing.IsFading);
            if (oldest >= 0)
                Silence(Playing[oldest]);
            Playing.Add(voice);
        }
    }

    internal static void Stop(Voice voice)
    {
        lock (Gate)
            Silence(voice);
    }

    internal static void Recycle(Voice voice) => Spare.Push(voice);

    internal static void AddRecent(Voice voice, Span<float> samples, int channel)
    {
        lock (Gate)
            voice.AddRecent(samples, channel);
    }

    private static void Master(Span<float> block)
    {
        var peak = LoudestPeak;
        foreach (var sample in block)
            peak = MathF.Max(peak, MathF.Abs(sample));
        var wanted = LoudestPeak / peak;
        for (var i = 0; i < block.Length; i++)
        {
            _gain += (wanted - _gain) * (wanted < _gain ? Attack : Release);
            block[i] = Limit(block[i] * _gain);
        }
    }

    private static void Silence(Voice voice)
    {
        if (HasLoudspeaker && voice.IsSounding)
            Playing.Add(voice.FadeOut());
        voice.End();
        Playing.Remove(voice);
    }

    // Straight up to 0.7, then bent: loud moments get dense instead of cracking.
    private static float Limit(float sample)
    {
        var size = MathF.Abs(sample);
        return size <= 0.7f ? sample : MathF.CopySign(0.7f + 0.3f * MathF.Tanh((size - 0.7f) / 0.3f), sample);
    }
}
