using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The kinds of sounds, each with its own group in one of the <see cref="Mixers"/>.</summary>
public enum AudioChannel
{
    GamePlay = 0,
    UI = 1,
    Music1 = 2,
    Music2 = 3,
}

/// <summary>The source that plays a channel.</summary>
[Storable]
public struct AudioSourceData
{
    public AudioChannel AudioChannel;
    public AudioSource? AudioSource;
}

/// <summary>The sound sources of a scene or of the local hero, and the two mixes of its music.</summary>
public sealed class AudioMapper : Behaviour
{
    private static readonly AudioChannel[] Heard = [AudioChannel.Music1, AudioChannel.Music2, AudioChannel.UI, AudioChannel.GamePlay];

    public AudioSourceData[] AudioSourceData = [];

    public MixerSnapshot? MusicSnapshot1 { get; set; } = Mixers.Calm;
    public MixerSnapshot? MusicSnapshot2 { get; set; } = Mixers.Announcing;

    public AudioSourceData[] GetAudioSourceData() => AudioSourceData;

    /// <param name="index">1 or 2.</param>
    public MixerSnapshot? GetAudioMixerSnapshot(int index) => index switch { 1 => MusicSnapshot1, 2 => MusicSnapshot2, _ => null };

    public (MixerSnapshot? First, MixerSnapshot? Second) GetAudioMixerSnapshots() => (MusicSnapshot1, MusicSnapshot2);

    public void SetAudioSourceEnabled(AudioChannel channel, bool on)
    {
        foreach (var entry in AudioSourceData)
        {
            if (entry.AudioChannel != channel)
                continue;
            entry.AudioSource.OrNothing()?.SceneObject.SetActive(on);
            return;
        }
    }

    /// <summary>All heroes have sound sources, but only those of the player's own hero may be heard.</summary>
    public void SetAudioListenerEnabled(bool on)
    {
        foreach (var channel in Heard)
            SetAudioSourceEnabled(channel, on);
    }

    protected override void OnCreated()
    {
        foreach (var entry in AudioSourceData)
        {
            if (entry.AudioSource is { Output: null } source)
                source.Output = Mixers.Of(entry.AudioChannel);
        }
    }
}
