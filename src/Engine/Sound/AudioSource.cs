using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Plays clips, from its object's place when it is positional.</summary>
public sealed class AudioSource : Behaviour
{
    private readonly List<Voice> _voices = [];
    private Voice? _main;
    private AudioGroup? _group;

    [Stored] public AudioClip? Clip { get; set; }

    [Stored] public float Volume { get; set; } = 1;

    /// <summary>Speed of playing; 2 is an octave up.</summary>
    [Stored] public float Pitch { get; set; } = 1;

    [Stored] public bool Loop { get; set; }

    [Stored] public bool PlayOnEnable { get; set; }

    /// <summary>0 sounds the same everywhere, 1 fades and moves with the distance to the listener.</summary>
    [Stored] public float SpatialBlend { get; set; }

    /// <summary>Full volume within this distance.</summary>
    [Stored] public float MinDistance { get; set; } = 10;

    /// <summary>Silent from this distance on; in between the volume falls in a straight line.</summary>
    [Stored] public float MaxDistance { get; set; } = 25;

    /// <summary>How wide a positional sound is, in degrees: at 180 it is never on one side only.</summary>
    [Stored] public float Spread { get; set; } = 180;

    /// <summary>The mixer group that the source plays through unless code sets <see cref="Output"/>; empty for the default one.</summary>
    [Stored]
    public string Group
    {
        get;
        set => (field, _group) = (value, FindGroup?.Invoke(value));
    } = "";

    public AudioGroup? Output { get; set; }

    /// <summary>The mixer group that the source plays through in the end.</summary>
    public AudioGroup? Route => Output ?? (_group ??= FindGroup?.Invoke(Group));

    /// <summary>Finds a mixer group by the name in <see cref="Group"/>. The game sets it, since the mixers are its own.</summary>
    public static Func<string, AudioGroup>? FindGroup { get; set; }

    /// <summary>True while the clip or a one-shot sounds or waits for its delay.</summary>
    public bool IsPlaying
    {
        get
        {
            foreach (var voice in _voices)
                if (!voice.IsOver)
                    return true;
            return false;
        }
    }

    /// <summary>Seconds into the clip.</summary>
    public float Time => _main is { IsOver: false } ? (float)(_main.Position / AudioClip.SampleRate) : 0;

    /// <summary>Plays the clip from its start.</summary>
    public void Play() => PlayDelayed(0);

    public void PlayDelayed(float seconds)
    {
        if (_main is not null)
            SoundStage.Stop(_main);
        _main = Clip.IsAlive() ? Begin(Clip, 1, seconds, Loop) : null;
    }

    /// <summary>Plays a clip once, over whatever sounds already.</summary>
    public void PlayOneShot(AudioClip clip, float volume = 1) => Begin(clip, volume, 0, loop: false);

    public void Stop()
    {
        foreach (var voice in _voices)
            SoundStage.Stop(voice);
    }

    /// <summary>Plays a clip once at a place in the world, on an object of its own that goes when the clip ends.</summary>
    public static AudioSource PlayAt(AudioClip clip, Vector3 position, float volume = 1, AudioGroup? output = null)
    {
        var source = new SceneObject($"Sound {clip.Name}").AddComponent<AudioSource>();
        source.Transform.Position = position;
        (source.Clip, source.Volume, source.Output, source.SpatialBlend) = (clip, volume, output, 1);
        source.Play();
        source.SceneObject.AddComponent<DestroyWhenSilent>();
        return source;
    }

    /// <summary>Copies the samples that the source played last; channel 0 is left, 1 right.</summary>
    public void GetOutputData(Span<float> samples, int channel)
    {
        samples.Clear();
        foreach (var voice in _voices)
            SoundStage.AddRecent(voice, samples, channel);
    }

    protected override void OnEnabled()
    {
        SoundStage.Add(this);
        if (PlayOnEnable)
            Play();
    }

    protected override void OnDisabled()
    {
        Stop();
        SoundStage.Remove(this);
    }

    /// <summary>Hands place and volume on to the voices; called once a frame.</summary>
    internal void Publish()
    {
        for (var i = _voices.Count - 1; i >= 0; i--)
        {
            if (!_voices[i].IsOver)
                continue;
            if (_main == _voices[i])
                _main = null;
            SoundStage.Recycle(_voices[i]);
            _voices.RemoveAt(i);
        }
        if (_voices.Count == 0)
            return;
        var (left, right) = Gains();
        foreach (var voice in _voices)
            voice.Aim(left * voice.Volume, right * voice.Volume, Pitch);
    }

    private Voice? Begin(AudioClip clip, float volume, float delay, bool loop)
    {
        if (!IsActiveAndEnabled)
            return null;
        var (left, right) = Gains();
        var voice = SoundStage.TakeVoice();
        voice.Begin(this, clip, volume, delay, loop);
        voice.Aim(left * volume, right * volume, Pitch);
        SoundStage.Start(voice);
        _voices.Add(voice);
        return voice;
    }

    private (float Left, float Right) Gains()
    {
        var gain = Volume * (Route?.Gain ?? 1);
        var listener = AudioListener.Current;
        if (SpatialBlend <= 0 || listener is null)
            return (gain, gain);
        var offset = listener.Transform.InverseTransformPoint(Transform.Position);
        var distance = offset.Length();
        var near = distance <= MinDistance ? 1 : Math.Clamp((MaxDistance - distance) / Math.Max(MaxDistance - MinDistance, 0.001f), 0, 1);
        var side = distance < 0.01f ? 0 : offset.X / distance * (1 - Math.Clamp(Spread, 0, 360) / 360);
        gain *= 1 + (near - 1) * SpatialBlend;
        side *= SpatialBlend;
        return (gain * MathF.Min(1, 1 - side), gain * MathF.Min(1, 1 + side));
    }

    private sealed class DestroyWhenSilent : Behaviour
    {
        protected override void OnLateFrame()
        {
            if (!GetComponent<AudioSource>()!.IsPlaying)
                SceneObject.Destroy();
        }
    }
}
