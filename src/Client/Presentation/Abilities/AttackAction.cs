using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What appears when an ability strikes: a swing, a blast, a shot in flight.</summary>
public class AttackAction : AbilityAction, IAttackEvents
{
    /// <summary>Seconds that the graphic stays after the ability.</summary>
    public float DestroyDelay;

    [Stored] public EngineEvent OnHitSequence { get; } = new();

    protected override bool ActiveWhenTriggered => true;
    protected override float LingerSeconds => DestroyDelay;

    public override void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        PlayActionSequence();
        SetTriggeredState();
    }

    public unsafe void OnAbilityHit(EventOnAbilityHit hit)
    {
        var struck = LockstepGame.Frame!.GetCharacter(hit.entityHit);
        if (struck == null || !hit.entityHit.TryGetCharacterView(out var view))
            return;
        // Helpful abilities affect only friends, and harmful ones only enemies.
        if (IsAbilityFriendly != (struck->CharacterStatus.Team == AbilityActionRoot.OwnerTeam))
            return;
        OnHitSequence.Invoke();
        AbilityActionRoot.GotHitSequence?.OnGotHit(view.SequenceController, view.SceneObject, null);
    }

    public override void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed)
    {
        SetTriggeredState();
        DespawnAfter(DestroyDelay);
    }
}
