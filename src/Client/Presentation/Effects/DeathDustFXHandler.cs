using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Raises dust where a body falls. Called by the clip of the fall.</summary>
public sealed class DeathDustFXHandler : Behaviour
{
    public ParticleSystem? deathDustParticleSystem;

    public void SpawnDeathDustFX()
    {
        // On a hidden body the dust would wait, and rise only when the body is seen again.
        if (deathDustParticleSystem is { IsActiveAndEnabled: true })
            deathDustParticleSystem.Play();
    }
}
