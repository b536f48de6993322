using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What a sound of the interface is for. It is only recorded with each request, and does not affect playback.</summary>
public enum UIAudioPriority
{
    Close,
    Open,
    Error,
    Default,
}

/// <summary>Plays the short sounds of menus, one at a time, on the source that the present scene has tagged for them.</summary>
public sealed class UIAudioManager(int sampleLength = 512, float loudNessGateThresholdDB = -6)
{
    public const string UIAudioSourceTag = "UIAudioSource";
    private const string NotFound = "[AudioManager (Singleton)] Failed to find UI AudioSource! ";

    private AudioSource? _defaultUIAudioSource;
    private float _loudnessGateThreshold = MathF.Pow(10, loudNessGateThresholdDB);
    private float[] _samplesLeft = new float[sampleLength];
    private float[] _samplesRight = new float[sampleLength];

    /// <summary>The clip that was played last, and what it was for.</summary>
    public (AudioClip? Clip, UIAudioPriority Priority) Latest { get; private set; }

    public float LoudNessGateThresholdDB
    {
        get => MathF.Log10(_loudnessGateThreshold);
        set => _loudnessGateThreshold = MathF.Pow(10, value);
    }

    /// <summary>Plays a clip in place of what the source is playing. Without any source nothing is heard.</summary>
    public bool SendPlayRequest(AudioClip requestClip, UIAudioPriority requestPriority = UIAudioPriority.Default, AudioSource? source = null)
    {
        source ??= _defaultUIAudioSource ?? FindAudioSource();
        if (!source.IsAlive())
            return true;
        if (source.IsPlaying)
            source.Stop();
        _PlayClip(requestClip, requestPriority, source);
        return true;
    }

    public void _PlayClip(AudioClip clip, UIAudioPriority newPrior, AudioSource src)
    {
        src.PlayOneShot(clip);
        Latest = (clip, newPrior);
    }

    public AudioSource? FindAudioSource()
    {
        var tagged = Objects.WithTag(UIAudioSourceTag).ToArray();
        var found = tagged.Select(static candidate => candidate.GetComponent<AudioSource>()).FirstOrDefault(static source => source is not null);
        if (found is not null)
            return _defaultUIAudioSource = found;
        Log.Error(NotFound + (tagged.Length == 0
            ? $"No Sceneobjects found with tag \"{UIAudioSourceTag}\"."
            : $"None of the SceneObjects with tag \"{UIAudioSourceTag}\" had an AudioSource component."));
        return null;
    }

    /// <summary>Looks for a new source if the present one was destroyed with its scene, or is disabled.</summary>
    public void OnSceneChanged(Scene oldScene, Scene newScene)
    {
        if (!_defaultUIAudioSource.IsAlive() || !_defaultUIAudioSource.IsActiveAndEnabled)
            FindAudioSource();
    }

    public void SetLoudnessEvalSampleLength(int newNum) => (_samplesLeft, _samplesRight) = (new float[newNum], new float[newNum]);

    /// <summary>How loud a source is at the moment.</summary>
    public float GetSourceLoudness(AudioSource source)
    {
        source.GetOutputData(_samplesLeft, 0);
        source.GetOutputData(_samplesRight, 1);
        return (_samplesLeft.Sum(MathF.Abs) + _samplesRight.Sum(MathF.Abs)) / _samplesLeft.Length;
    }
}
