using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Raises dust where a body falls. Called by the clip of the fall.</summary>
public sealed class DeathDustFXHandler : Behaviour
{
    public ParticleSystem? deathDustParticleSystem;

    public void SpawnDeathDustFX()
    {
        // That of a hidden body would wait, and rise when the body is next seen.
        if (deathDustParticleSystem is { IsActiveAndEnabled: true })
            deathDustParticleSystem.Play();
    }
}
