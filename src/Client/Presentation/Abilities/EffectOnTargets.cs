using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows an effect on each visible character that is hit by a killstreak without shots.</summary>
public sealed unsafe class EffectOnTargets : Behaviour
{
    public EntityPrefabRoot entityPrefabRoot = null!;

    /// <summary>The view of the killstreak's ability, which names the effect.</summary>
    public AbilityView abilityView = null!;

    /// <summary>Metres; the template is one metre wide.</summary>
    public float effectWidth = 3;

    protected override void OnEnabled() => this.Listen<EventOnCharacterDamaged>(OnCharacterDamaged);

    private void OnCharacterDamaged(EventOnCharacterDamaged damaged)
    {
        var frame = LockstepGame.Frame!;
        var killstreak = frame.GetKillstreak(entityPrefabRoot.EntityRef);
        if (killstreak == null || (EntityRef)killstreak->owner != (EntityRef)damaged.Sender
            || damaged.Ability.Asset is not { } ability || ability != killstreak->killstreakBehaviour.m_projectileLink.Instance
            || !damaged.Character.TryGetCharacterView(out var target) || target.visionHandler is { GetIsShowing: false })
            return;
        var effect = PoolController.SpawnInstance(abilityView.OnHitFXPrefab!, Transform.Parent);
        (effect.Transform.Position, effect.Transform.LocalScale) = (target.Transform.Position, new(effectWidth));
        PoolController.SetInstanceActive(effect, true);
    }
}
