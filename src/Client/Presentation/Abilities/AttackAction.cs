using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What appears when an ability strikes: a swing, a blast, a shot in flight.</summary>
public class AttackAction : AbilityAction
{
    /// <summary>Seconds that the graphic stays after the ability.</summary>
    public float DestroyDelay;

    [Stored] public EngineEvent OnHitSequence { get; } = new();

    protected override bool ActiveWhenTriggered => true;
    protected override float LingerSeconds => DestroyDelay;

    protected override void AddListeners()
    {
        this.Listen<EventOnAbilityTriggered>(OnAbilityTriggered);
        this.Listen<EventOnAbilityHit>(OnAbilityHit);
        this.Listen<EventOnAbilityDestroyed>(OnAbilityDestroyed);
    }

    protected virtual void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (!AbilityActionRoot.EntityRefAreEqual(triggered.Ability))
            return;
        PlayActionSequence();
        SetTriggeredState();
    }

    private unsafe void OnAbilityHit(EventOnAbilityHit hit)
    {
        if (!AbilityActionRoot.EntityRefAreEqual(hit.Ability))
            return;
        var struck = LockstepGame.Frame!.GetCharacter(hit.entityHit);
        if (struck == null || !hit.entityHit.TryGetCharacterView(out var view))
            return;
        // Help is for friends, harm for the others.
        if (IsAbilityFriendly != (struck->CharacterStatus.Team == AbilityActionRoot.OwnerTeam))
            return;
        OnHitSequence.Invoke();
        AbilityActionRoot.GotHitSequence?.OnGotHit(view.SequenceController, view.SceneObject, null);
    }

    private void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed)
    {
        if (!AbilityActionRoot.EntityRefAreEqual(destroyed.Ability))
            return;
        SetTriggeredState();
        DespawnAfter(DestroyDelay);
    }
}
