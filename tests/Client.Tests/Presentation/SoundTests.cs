using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed class SoundTests
{
    private readonly AudioClip _second = new("second", new float[AudioClip.SampleRate * 2]);

    public SoundTests() => GameLoop.Reset();

    [Fact]
    public void MusicStepsBackForAnEventAndReturnsOrEndsAsTold()
    {
        var music = Source(AudioChannel.Music1);
        Source(AudioChannel.Music2);
        AudioService.SetMusicSnapshots(Mixers.Calm, Mixers.Announcing);
        Mixers.Calm.TransitionTo(0);
        var usual = Mixers.Of(AudioChannel.Music1).Level;
        music.Loop = true;
        AudioService.PlayAudioClip(AudioChannel.Music1, _second);

        music.StartRoutine(AudioService.PlayMusicEvent(_second));
        Pass(0.5f);
        Assert.True(Mixers.Of(AudioChannel.Music1).Level < usual / 2);
        Pass(1.5f);
        Assert.Equal(usual, Mixers.Of(AudioChannel.Music1).Level, 3);
        Assert.True(music.IsPlaying);

        music.StartRoutine(AudioService.PlayMusicEventThenStop(_second));
        Pass(2);
        Assert.False(music.IsPlaying);
    }

    [Fact]
    public void AVolumeIsKeptOnlyWhenThePlayerHasChosenIt()
    {
        var slider = new SceneObject("Volume", null, active: false);
        var handler = slider.AddComponent<AudioMixerValueHandler>();
        (handler.prefsName, handler.mixers) = ("TestVolume", [MixerKind.Interface]);
        slider.SetActive(true);
        Assert.False(Preferences.Has("TestVolume"));
        Assert.True(Mixers.Of(MixerKind.Interface).GetFloat(AudioMixer.VolumeParameter, out var usual));
        handler.Value = 1;
        Assert.Equal(1, Preferences.GetFloat("TestVolume"));
        Mixers.Of(MixerKind.Interface).GetFloat(AudioMixer.VolumeParameter, out var quiet);
        Assert.True(quiet < usual);
        handler.Value = 7;
    }

    [Fact]
    public void ASoundInTheWorldRisesHoldsFallsAndCanBeginAnew()
    {
        var place = new SceneObject("Place", null, active: false);
        var sound = place.AddComponent<WorldAudioFX>();
        sound.AudioSource = place.AddComponent<AudioSource>();
        sound.AudioSource.Clip = _second;
        (sound.TimeToLive, sound.FadeInTime, sound.FadeOutTime, sound.RecycleOnDisable) = (3, 1, 1, true);
        place.SetActive(true);
        foreach (var volume in (float[])[0.5f, 1, 1, 1, 0.5f])
        {
            Pass(0.5f);
            Assert.Equal(volume, sound.AudioSource.Volume, 1);
        }
        place.SetActive(false);
        place.SetActive(true);
        Pass(0.5f);
        Assert.Equal(0.5f, sound.AudioSource.Volume, 1);
        Pass(2.6f);
        Assert.False(place.ActiveSelf);
    }

    private static AudioSource Source(AudioChannel channel)
    {
        var source = new SceneObject(channel.ToString()).AddComponent<AudioSource>();
        source.Output = Mixers.Of(channel);
        AudioService.SetAudioSource(channel, source);
        return source;
    }

    private static void Pass(float seconds)
    {
        for (var passed = 0f; passed < seconds - 0.001f; passed += 1 / 60f)
            GameLoop.Step(1 / 60f);
    }
}
