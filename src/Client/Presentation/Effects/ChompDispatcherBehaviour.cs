using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What a bite leaves hanging on its victim, until it bursts.</summary>
public sealed class ChompDispatcherBehaviour : Behaviour
{
    public SceneObject? Mesh;
    public DeathParticlesEffect? deathParticleEffect;

    /// <summary>Called by an animation.</summary>
    public void OnDespawn()
    {
        Mesh?.SetActive(false);
        deathParticleEffect?.RunKillEffect();
    }

    protected override void OnEnabled() => Mesh?.SetActive(true);
}
