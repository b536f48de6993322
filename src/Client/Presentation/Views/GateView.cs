using System.Collections;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a gate, whose door opens for its own heroes until somebody breaks it.</summary>
public sealed class GateView : ObjectiveView
{
    public GateViewVisual gateViewVisual = null!;

    /// <summary>Only the door lights up when somebody strikes the gate or aims at it.</summary>
    public void SetVisual(GateViewVisual visual)
    {
        gateViewVisual = visual;
        SceneObject.GetComponentInChildren<CharacterHighlightView>()?.SetHighlightedSceneobjects(visual.HighlightableMeshes);
    }

    protected override void Setup()
    {
        base.Setup();
        SetVisual(gateViewVisual);
        gateViewVisual.Restore(Team, IsShielded());
        ViewHelper.OnGateAdded.Invoke(this);
    }

    protected override void TurnOffShield() => gateViewVisual.ShieldOff();

    protected override void ShowAsDead()
    {
        base.ShowAsDead();
        gateViewVisual.Die();
    }

    protected override IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        gateViewVisual.Die();
        yield break;
    }

    protected override void Respawn(EventOnCharacterRespawn? respawn)
    {
        base.Respawn(respawn);
        gateViewVisual.Restore(Team, IsShielded());
    }
}
