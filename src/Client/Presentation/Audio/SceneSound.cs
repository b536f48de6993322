using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Registers a scene's sound sources with <see cref="AudioService"/>, and starts the scene's music.</summary>
public sealed class SceneSound : Behaviour
{
    public AudioMapper? Sources;
    public AudioClip? Music;

    /// <summary>Seconds of quiet before the music.</summary>
    public float MusicDelay;

    protected override void OnFirstFrame()
    {
        if (Sources == null)
            return;
        AudioService.SetAudioSourceData(Sources.GetAudioSourceData());
        AudioService.SetMusicSnapshots(Sources.MusicSnapshot1, Sources.MusicSnapshot2);
        AudioService.SetRunner(this);
        Sources.MusicSnapshot1?.TransitionTo(0);
        if (Music == null || AudioService.GetAudioSource(AudioChannel.Music1) is not { } source)
            return;
        (source.Clip, source.Loop) = (Music, true);
        source.PlayDelayed(MusicDelay);
    }
}
