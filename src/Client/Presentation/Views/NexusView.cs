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
        // Wherever the player is, this is what the match was about.
        CameraController.SetCameraTarget.Invoke(Transform);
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
