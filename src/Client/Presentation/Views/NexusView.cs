using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows the heart of a base, whose fall ends the match.</summary>
public sealed class NexusView : ObjectiveView
{
    public SceneObject? EndGameExplosionObject;

    private Transform? _formerCameraTarget;

    /// <summary>The nexus of the player's team, if it has one.</summary>
    public static NexusView? Own =>
        ViewHelper.EntityRefToCharacterView.Values.OfType<NexusView>().FirstOrDefault(static nexus => nexus.Team == ViewHelper.localTeam);

    public void Explode()
    {
        characterGraphic?.SetActive(false);
        EndGameExplosionObject?.SetActive(true);
        Haptics.Play(HapticType.NexusExplosion);
        _formerCameraTarget = CameraController.instance?.FollowTarget;
        // Every player sees the explosion, wherever the camera was.
        CameraController.SetCameraTarget.Invoke(Transform);
    }

    protected override void Setup()
    {
        base.Setup();
        EndGameExplosionObject?.SetActive(false);
    }

    /// <summary>Takes the explosion back: the nexus was only predicted to fall.</summary>
    protected override void Respawn(EventOnCharacterRespawn? respawn)
    {
        base.Respawn(respawn);
        EndGameExplosionObject?.SetActive(false);
        if (CameraController.instance?.FollowTarget == Transform)
            CameraController.SetCameraTarget.Invoke(_formerCameraTarget.OrNothing());
    }

    protected override IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        Explode();
        yield break;
    }
}
