using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The dust, light and sounds of a chest. Its animation clips call these methods by name, with "1" for on.</summary>
public sealed class ChestVFX : Behaviour
{
    private const string On = "1";

    public SceneObject vfxLand = null!;
    public SceneObject vfxOpen = null!;

    /// <summary>The light that leaks out under the lid.</summary>
    public SceneObject vfxLine = null!;

    /// <summary>The light of the chest's rarity; it tints every effect below the chest that is left white.</summary>
    public Color light = Color.White;

    /// <summary>Jolts the camera when the chest lands and when it bursts.</summary>
    public ClipPlayer? cameraShake;

    public AudioSource sound = null!;
    public AudioClip fallSound = null!;
    public AudioClip landSound = null!;
    public AudioClip rattleSound = null!;
    public AudioClip chargeSound = null!;
    public AudioClip openSound = null!;

    public void Fall() => sound.PlayOneShot(fallSound);

    public void Land()
    {
        vfxLand.SetActive(true);
        sound.PlayOneShot(landSound);
        cameraShake?.Play("Thud");
    }

    public void CloseVFxLand() => vfxLand.SetActive(false);

    public void Rattle() => sound.PlayOneShot(rattleSound);

    public void OpenLine(string index) => Switch(vfxLine, index == On, chargeSound);

    public void OpenBox(string index)
    {
        if (index == On && !vfxOpen.ActiveSelf)
            cameraShake?.Play("Blast");
        Switch(vfxOpen, index == On, openSound);
    }

    protected override void OnCreated()
    {
        foreach (var particles in SceneObject.GetComponentsInChildren<ParticleSystem>(includeInactive: true))
        {
            if (particles.Glows && particles.StartColor.WithAlpha(1) == Color.White)
                particles.StartColor *= light;
        }
    }

    protected override void OnDisabled()
    {
        vfxLand.SetActive(false);
        vfxLine.SetActive(false);
        vfxOpen.SetActive(false);
    }

    // When the player skips the animation, an effect may be switched on that is on already. Its sound must not play twice.
    private void Switch(SceneObject effect, bool on, AudioClip clip)
    {
        if (on && !effect.ActiveSelf)
            sound.PlayOneShot(clip);
        effect.SetActive(on);
    }
}
