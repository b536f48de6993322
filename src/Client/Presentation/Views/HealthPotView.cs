using System.Collections;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a pot that heals whoever breaks it, and counts down until the next one stands there.</summary>
public sealed unsafe class HealthPotView : CharacterView
{
    /// <summary>The countdown above the pot's place.</summary>
    public HealthPotUIBar? potUIBar;

    protected override void Setup()
    {
        base.Setup();
        ViewHelper.OnHealthPotAdded.Invoke(this);
    }

    protected override void UpdateLoop()
    {
        var pot = Find(EntityRef);
        if (IsDead && pot != null && potUIBar != null)
            potUIBar.UpdateTimer((int)MathF.Ceiling(pot->CharacterStatus.RespawnTimer.AsFloat));
    }

    protected override void Death(EventOnCharacterDeath death)
    {
        IsDead = true;
        OnDespawn();
    }

    protected override IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        characterGraphic?.SetActive(false);
        yield break;
    }
}
