using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Stands on a character's view, and tells with each new target of the player whether it is this character or one of its squad.</summary>
public sealed unsafe class LocalPlayerTargetingListenerView : Behaviour
{
    public Transform? viewTransform;

    [Stored] public EngineEvent<bool> OnEntityTargeted { get; } = new();

    public EntityPrefabRoot? PrefabRoot => field ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();

    public bool IsLocalPlayerTargetingMySquad(Transform? target)
    {
        if (!ViewHelper.localPlayerView.IsAlive() || LockstepGame.Frame is not { } frame)
            return target == (viewTransform ?? Transform);
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || hero->CharacterStatus.IsDead || PrefabRoot is not { } root)
            return false;
        var theirs = frame.GetCharacter(hero->Target);
        var mine = frame.GetCharacter(root.EntityRef);
        return theirs != null && mine != null && !mine->CharacterStatus.IsDead && SquadOf(frame, theirs) == SquadOf(frame, mine);
    }

    protected override void OnEnabled()
    {
        viewTransform = SceneObject.GetComponentInParent<CharacterView>()?.Transform ?? viewTransform;
        Listen(AttackTargetReticle.SetAttackTarget, target => OnEntityTargeted.Invoke(IsLocalPlayerTargetingMySquad(target)));
    }

    private static EntityRef SquadOf(Frame frame, Character* character) =>
        character->CharacterData.GetSquadRef(frame, character) is { IsNull: false } squad ? squad.Ref : character->EntityRef;
}
