using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Raises dust where a body falls. Called by the clip of the fall.</summary>
public sealed class DeathDustFXHandler : Behaviour
{
    public ParticleSystem? deathDustParticleSystem;

    public void SpawnDeathDustFX() => deathDustParticleSystem?.Play();
}
