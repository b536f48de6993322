using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>An ability whose effect comes out of its user, from a point of the rig, and goes where the user looks.</summary>
public sealed unsafe class TimedAbilityView : AbilityView
{
    /// <summary>Where the effect begins. A rig without that point uses its root.</summary>
    public EffectTarget Target;

    /// <summary>The effect is seen on the victim instead.</summary>
    public bool OnVictim;

    public SceneObject? PrefabToCreate;

    protected override void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (IsActive && entityPrefabRoot.EntityRef == (EntityRef)triggered.Ability && PrefabToCreate is { } template && IsVisible())
            SpawnEffect(template);
        base.OnAbilityTriggered(triggered);
    }

    private void SpawnEffect(SceneObject template)
    {
        var ability = Find();
        if (ability == null || !ability->Sender.TryGetPrefabInstance(out var sender))
            return;
        var hero = sender.GetComponent<CharacterView>();
        var source = SequenceController.GetTransformFromEffectTarget(Target, hero?.TargetMap) ?? sender.Transform;
        if (OnVictim && ability->Target.Ref.TryGetPrefabInstance(out var victim))
            source = victim.Transform;
        var instance = PoolController.SpawnInstance(template, sender.Transform.Parent);
        (instance.Transform.Position, instance.Transform.Rotation) = (source.Position, sender.Transform.Rotation);
        if (instance.GetComponentInChildren<TimedEffect>(includeInactive: true) is { } effect)
        {
            var owner = LockstepGame.Frame!.GetCharacter(ability->Sender);
            effect.Follow(entityPrefabRoot.EntityRef, sender.Transform, owner == null ? Team.None : owner->CharacterStatus.Team);
        }
        PoolController.SetInstanceActive(instance, true);
    }
}
