using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Plays a sound each time an effect is shown.</summary>
public sealed class EffectSound : Behaviour
{
    /// <summary>One of these is picked at random.</summary>
    public AudioClip[] Clips = [];

    public float Volume = 1;

    protected override void OnEnabled()
    {
        if (Clips.Length > 0)
            WorldSounds.Play(Clips[Dice.Range(0, Clips.Length)], Transform.Position, Volume);
    }
}
