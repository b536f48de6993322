using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A sound in the world that fades in and out, and then destroys its object or leaves it for reuse.</summary>
public sealed class WorldAudioFX : Behaviour
{
    public AudioSource? AudioSource;
    public float FadeOutTime;
    public float FadeInTime;

    /// <summary>Seconds in all; 0 means as long as the clip.</summary>
    public float TimeToLive;

    public float AudioVolume = 1;

    /// <summary>The object is only deactivated at the end, to be used again.</summary>
    public bool RecycleOnDisable;

    private double _start;

    protected override void OnEnabled()
    {
        if (AudioSource == null)
        {
            SceneObject.Destroy();
            return;
        }
        AudioSource.Output ??= Mixers.Effects;
        if (TimeToLive == 0)
            TimeToLive = AudioSource.Clip?.Length ?? 0;
        _start = Clock.Now;
        AudioSource.Volume = FadeInTime > 0 ? 0 : AudioVolume;
        AudioSource.Play();
    }

    protected override void OnFrame()
    {
        var time = (float)(Clock.Now - _start);
        if (time >= TimeToLive)
        {
            End();
            return;
        }
        var rise = FadeInTime > 0 ? time / FadeInTime : 1;
        var fall = FadeOutTime > 0 ? (TimeToLive - time) / FadeOutTime : 1;
        AudioSource!.Volume = AudioVolume * Math.Clamp(MathF.Min(rise, fall), 0, 1);
    }

    protected override void OnDisabled()
    {
        if (RecycleOnDisable)
            AudioSource.OrNothing()?.Stop();
        else
            SceneObject.Destroy();
    }

    private void End()
    {
        if (RecycleOnDisable)
            SceneObject.SetActive(false);
        else
            SceneObject.Destroy();
    }
}
