using System.Collections;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Stands for a gate of the match; what one sees of it is part of the scene.</summary>
public sealed class GateView : ObjectiveView
{
    private GateViewVisual? gateViewVisual;

    public void SetVisual(GateViewVisual visual)
    {
        gateViewVisual = visual;
        visual.Restore(IsShielded());
    }

    protected override void Setup()
    {
        base.Setup();
        ViewHelper.OnGateAdded.Invoke(this);
    }

    protected override void TurnOffShield() => gateViewVisual?.ShieldOff();

    protected override void ShowAsDead()
    {
        base.ShowAsDead();
        gateViewVisual?.Die();
    }

    protected override IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        gateViewVisual?.Die();
        yield break;
    }

    protected override void Respawn(EventOnCharacterRespawn? respawn)
    {
        base.Respawn(respawn);
        gateViewVisual?.Restore(IsShielded());
    }
}
