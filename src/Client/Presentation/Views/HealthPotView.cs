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
        if (pot == null || potUIBar == null)
            return;
        // A pot has no timer of its own: its camp brings it back.
        var camp = IsDead ? LockstepGame.Frame!.GetCamp(pot->Owner.Ref) : null;
        var isSeen = camp != null && pot->Owner.Ref.TryGetPrefabInstance(out var root) && root.GetComponent<CampView>()?.GetIsVisible() == true;
        potUIBar.UpdateTimer(isSeen ? (int)MathF.Ceiling(camp->CampStatus.RespawnTimer.AsFloat) : 0);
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
