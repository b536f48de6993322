using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the heart of a base, whose fall ends the match.</summary>
public sealed class NexusView : ObjectiveView
{
    public SceneObject? EndGameExplosionObject;

    public void Explode()
    {
        characterGraphic?.SetActive(false);
        EndGameExplosionObject?.SetActive(true);
    }

    protected override void Setup()
    {
        base.Setup();
        EndGameExplosionObject?.SetActive(false);
    }

    protected override IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        Explode();
        yield break;
    }
}
