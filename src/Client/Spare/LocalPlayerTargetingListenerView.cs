using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Stands on a character's view, and tells with each new target of the player whether it is this character or one of its squad.</summary>
public sealed class LocalPlayerTargetingListenerView : Behaviour
{
    public Transform? viewTransform;

    [Stored] public EngineEvent<bool> OnEntityTargeted { get; } = new();

    public EntityPrefabRoot? PrefabRoot => field ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();

    public bool IsLocalPlayerTargetingMySquad(Transform? target) => ViewHelper.localPlayerView.IsAlive()
        ? PrefabRoot is { } root && TargetedSquad.Contains(root.EntityRef)
        : target == (viewTransform ?? Transform);

    protected override void OnEnabled()
    {
        viewTransform = SceneObject.GetComponentInParent<CharacterView>()?.Transform ?? viewTransform;
        Listen(AttackTargetReticle.SetAttackTarget, target => OnEntityTargeted.Invoke(IsLocalPlayerTargetingMySquad(target)));
    }
}
