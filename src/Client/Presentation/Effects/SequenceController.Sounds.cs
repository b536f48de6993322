using Thornmaw.Engine;

namespace Thornmaw.Client;

// The sounds of a rig. Their sources are few and used again.
public sealed partial class SequenceController
{
    private readonly List<(AudioSource Source, double End)> _activeAudio = [];
    private readonly Stack<AudioSource> _inactiveAudio = new();
    private Transform? _audioRootTransform;

    public void SetAudioRootTransform(Transform root) => _audioRootTransform = root;

    /// <summary>The pitch varies, or repeated hits would sound mechanical.</summary>
    public void SeqPlaySound(AudioClip? clip, float volume)
    {
        if (clip == null || !IsActiveAndEnabled)
            return;
        var source = TakeSource();
        (source.Clip, source.Pitch, source.Volume) = (clip, Dice.Range(0.95f, 1.05f), volume);
        source.SceneObject.SetActive(true);
        source.Play();
        _activeAudio.Add((source, Clock.Now + clip.Length / source.Pitch));
    }

    private AudioSource TakeSource()
    {
        while (_inactiveAudio.TryPop(out var idle))
        {
            if (idle.IsAlive())
                return idle;
        }
        var source = new SceneObject("Sound", _audioRootTransform.OrNothing() ?? Transform).AddComponent<AudioSource>();
        (source.MinDistance, source.MaxDistance) = (_minAudioDistance, _maxAudioDistance);
        (source.SpatialBlend, source.Spread, source.Output) = (1, 180, SFXAudioMixerGroup ?? Mixers.Effects);
        return source;
    }

    private void RecycleSilentSounds()
    {
        for (var i = _activeAudio.Count - 1; i >= 0; i--)
        {
            if (Clock.Now >= _activeAudio[i].End)
                RecycleAudioSource(i);
        }
    }

    private void StopSounds()
    {
        for (var i = _activeAudio.Count - 1; i >= 0; i--)
            RecycleAudioSource(i);
    }

    private void RecycleAudioSource(int index)
    {
        var source = _activeAudio[index].Source;
        _activeAudio.RemoveAt(index);
        if (!source.IsAlive())
            return;
        source.Stop();
        source.Clip = null;
        source.SceneObject.SetActive(false);
        _inactiveAudio.Push(source);
    }
}
