using System.Collections;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One piece of a playlist.</summary>
[Storable]
public sealed class ClipData
{
    public AudioClip? AudioClip;

    /// <summary>Seconds of quiet before the piece.</summary>
    public float PreDelay;

    public float PostDelay;
}

/// <summary>
/// Plays sounds that have no place in the world: menus, announcements and music. A scene or the local hero provides the
/// sources, and the last ones registered are used.
/// </summary>
public static class AudioService
{
    private const float Duck = 0.05f;
    private const float Return = 0.5f;

    private static readonly Dictionary<AudioChannel, AudioSource> _audioSources = [];
    private static readonly Dictionary<string, AudioClip> _audioClips = [];

    static AudioService() => GameLoop.WasReset += Forget;

    public static MixerSnapshot? MusicSnapshot1 { get; private set; }

    /// <summary>The mix while something plays over the music.</summary>
    public static MixerSnapshot? MusicSnapshot2 { get; private set; }

    /// <summary>Runs the routines that this class returns.</summary>
    public static Behaviour? Runner { get; private set; }

    public static void SetAudioSourceData(AudioSourceData[] table)
    {
        foreach (var entry in table)
        {
            if (entry.AudioSource != null)
                SetAudioSource(entry.AudioChannel, entry.AudioSource);
        }
    }

    public static void SetAudioSource(AudioChannel channel, AudioSource source) => _audioSources[channel] = source;

    public static void SetMusicSnapshots(MixerSnapshot? first, MixerSnapshot? second) => (MusicSnapshot1, MusicSnapshot2) = (first, second);

    public static void SetRunner(Behaviour runner) => Runner = runner;

    public static void SetAudioClipByName(string name, AudioClip clip) => _audioClips[name] = clip;

    public static void AddAudioClipToDictionary(AudioClip clip) => SetAudioClipByName(clip.Name, clip);

    public static AudioClip? GetAudioClipByName(string name) => _audioClips.GetValueOrDefault(name);

    public static AudioSource? GetAudioSource(AudioChannel channel) => _audioSources.GetValueOrDefault(channel).OrNothing();

    public static AudioSource? PlayAudioClip(AudioChannel channel, AudioClip clip)
    {
        if (GetAudioSource(channel) is not { } source)
            return null;
        source.Clip = clip;
        source.Play();
        return source;
    }

    public static void PlayAudioClipByName(AudioChannel channel, string name)
    {
        if (GetAudioClipByName(name) is { } clip)
            PlayAudioClip(channel, clip);
    }

    /// <summary>Plays a clip once somewhere in the world, mixed like its channel.</summary>
    public static void PlayAudioClipAtPosition(AudioChannel channel, AudioClip clip, Vector3 position)
    {
        if (GetAudioSource(channel) is not { } source)
            return;
        source.Clip = clip;
        AudioSource.PlayAt(clip, position, output: source.Output);
    }

    /// <summary>Puts a clip on the second music channel, without playing it.</summary>
    public static void PlayMusicClip(AudioChannel channel, AudioClip clip)
    {
        if (channel == AudioChannel.Music2 && MusicSnapshot1 != null && MusicSnapshot2 != null && GetAudioSource(channel) is { } source)
            source.Clip = clip;
    }

    /// <summary>Plays a clip over the music, which is quieter meanwhile.</summary>
    public static IEnumerator PlayMusicEvent(AudioClip clip) => PlayOver(clip, stopsMusic: false);

    /// <summary>Plays a clip in place of the music, which doesn't start again.</summary>
    public static IEnumerator PlayMusicEventThenStop(AudioClip clip) => PlayOver(clip, stopsMusic: true);

    /// <summary>Makes the music quieter for as long as another source plays.</summary>
    public static IEnumerator StepBackFor(AudioSource source)
    {
        MusicSnapshot2?.TransitionTo(Duck);
        while (source.IsAlive() && source.IsPlaying)
            yield return null;
        MusicSnapshot1?.TransitionTo(Return);
    }

    /// <summary>Plays a clip in place of the music, which starts again afterwards.</summary>
    public static IEnumerator PlayMusicEventThenRestart(AudioClip clip)
    {
        MusicSnapshot2?.TransitionTo(Duck);
        yield return Wait.Seconds(0.2f);
        GetAudioSource(AudioChannel.Music1)?.Stop();
        PlayAudioClip(AudioChannel.Music2, clip);
        while (IsEventPlaying)
            yield return null;
        MusicSnapshot1?.TransitionTo(Duck);
        yield return Wait.Seconds(0.2f);
        GetAudioSource(AudioChannel.Music1)?.Play();
        GetAudioSource(AudioChannel.Music2)?.Stop();
    }

    public static IEnumerator PlayMusicClipDataList(IEnumerable<ClipData> list)
    {
        foreach (var piece in list.ToArray())
        {
            yield return Wait.Seconds(piece.PreDelay);
            MusicSnapshot2?.TransitionTo(Duck);
            if (piece.AudioClip != null)
                PlayAudioClip(AudioChannel.Music2, piece.AudioClip);
            while (IsEventPlaying)
                yield return null;
            MusicSnapshot1?.TransitionTo(Return);
            yield return Wait.Seconds(piece.PostDelay);
        }
    }

    private static bool IsEventPlaying => GetAudioSource(AudioChannel.Music2)?.IsPlaying == true;

    private static IEnumerator PlayOver(AudioClip clip, bool stopsMusic)
    {
        MusicSnapshot2?.TransitionTo(Duck);
        yield return Wait.Seconds(0.2f);
        if (stopsMusic)
            GetAudioSource(AudioChannel.Music1)?.Stop();
        PlayAudioClip(AudioChannel.Music2, clip);
        while (IsEventPlaying)
            yield return null;
        MusicSnapshot1?.TransitionTo(Return);
    }

    private static void Forget()
    {
        _audioSources.Clear();
        _audioClips.Clear();
        (MusicSnapshot1, MusicSnapshot2, Runner) = (null, null, null);
    }
}
