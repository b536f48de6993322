using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Makes an effect heard each time it is shown.</summary>
public sealed class EffectSound : Behaviour
{
    /// <summary>One of them, by chance.</summary>
    public AudioClip[] Clips = [];

    public float Volume = 1;

    protected override void OnEnabled()
    {
        if (Clips.Length > 0)
            WorldSounds.Play(Clips[Dice.Range(0, Clips.Length)], Transform.Position, Volume);
    }
}
