using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Plays the short sounds of the world where they happen. They play on when the object that made them is gone.</summary>
public static class WorldSounds
{
    private static readonly List<AudioSource> Sources = [];

    static WorldSounds() => GameLoop.WasReset += Sources.Clear;

    public static void Play(AudioClip clip, Vector3 position, float volume = 1)
    {
        var source = TakeSource();
        source.Transform.Position = position;
        // The pitch varies, or repeated hits would sound mechanical.
        (source.Clip, source.Volume, source.Pitch) = (clip, volume, Dice.Range(0.94f, 1.06f));
        source.Play();
    }

    private static AudioSource TakeSource()
    {
        for (var i = Sources.Count - 1; i >= 0; i--)
        {
            if (!Sources[i].IsAlive())
                Sources.RemoveAt(i);
            else if (!Sources[i].IsPlaying)
                return Sources[i];
        }
        var source = new SceneObject("World sound").AddComponent<AudioSource>();
        (source.SpatialBlend, source.MinDistance, source.MaxDistance, source.Output) = (1, 9, 26, Mixers.Effects);
        Sources.Add(source);
        return source;
    }
}
