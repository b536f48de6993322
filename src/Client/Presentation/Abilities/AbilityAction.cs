using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>One thing that an ability shows: a graphic at the right time, and a sequence on whoever uses the ability.</summary>
public abstract unsafe class AbilityAction : Behaviour, IRampUpEvents
{
    /// <summary>Played on the ability's user.</summary>
    public Sequence? Sequence;

    public AbilityActionRoot AbilityActionRoot = null!;
    public SceneObject? Graphic;

    /// <summary>Tints the first picture of a warning.</summary>
    public WarnColorTemplate? WarnColors;

    public bool ScaleWithAbility = true;

    private double _endsAt;

    [Stored] public EngineEvent OnActionSequence { get; } = new();

    /// <summary>The ability helps whom it hits.</summary>
    protected bool IsAbilityFriendly { get; private set; }

    protected AbilityResources _abilityResources { get; private set; }

    /// <summary>The graphic is there after the trigger, as opposed to before it.</summary>
    protected abstract bool ActiveWhenTriggered { get; }

    /// <summary>Seconds that the graphic stays after the ability.</summary>
    protected virtual float LingerSeconds => 0;

    public void PlayActionSequence()
    {
        if (AbilityActionRoot.OwnerHeroView is { } hero)
            hero.SequenceController?.Play(Sequence, hero.SceneObject, null);
        OnActionSequence.Invoke();
    }

    public abstract void OnAbilityTriggered(EventOnAbilityTriggered triggered);

    public abstract void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed);

    /// <summary>Brings the graphic in line with the ability.</summary>
    protected void SetTriggeredState()
    {
        var ability = AbilityActionRoot.GetAbilityPointer();
        if (ability != null)
        {
            IsAbilityFriendly = ability->AbilityData.GetStatsForLevel(ability).OnHitEffects is [{ IsFriendly: true }, ..];
            _abilityResources = ability->AbilityResources;
        }
        if (Graphic == null)
            return;
        var shows = AbilityActionRoot.IsVisible && _abilityResources.HasTriggered == ActiveWhenTriggered;
        if (shows && ScaleWithAbility)
            AbilityActionRoot.ScaleGraphic(Graphic);
        if (shows && !ActiveWhenTriggered && WarnColors != null && Graphic.GetComponentInChildren<SpriteRenderer>(includeInactive: true) is { } picture)
            picture.Color = WarnColors.Of(AbilityActionRoot.OwnerTeam, IsAbilityFriendly);
        SetActiveState(shows);
    }

    protected virtual void SetActiveState(bool on) => Graphic!.SetActive(on);

    /// <summary>The graphic lies where the ability strikes, however its entity moves.</summary>
    protected void PutOnGround()
    {
        Graphic!.Transform.SetParent(AbilityActionRoot.Transform.Parent);
        Graphic.Transform.Position = _abilityResources.EndPosition.ToWorld();
    }

    /// <summary>Never at once: the newest event comes first, so whom the ability struck at its end is still to be told.</summary>
    protected void DespawnAfter(float seconds) => _endsAt = Clock.Now + seconds;

    protected void Despawn()
    {
        Enabled = false;
        AbilityActionRoot.RemoveActiveChild(Graphic);
    }

    protected override void OnFirstFrame()
    {
        AbilityActionRoot.AddActiveChild();
        if (AbilityActionRoot.GetAbilityPointer() == null)
        {
            Despawn();
            return;
        }
        AddListeners();
        SetTriggeredState();
    }

    protected override void OnFrame()
    {
        // An ability that was foreseen wrongly goes without a word.
        if (_endsAt == 0 && AbilityActionRoot.GetAbilityPointer() == null)
            DespawnAfter(LingerSeconds);
        if (_endsAt > 0 && Clock.Now >= _endsAt)
            Despawn();
    }

    private void AddListeners()
    {
        Hear<EventOnAbilityTriggered>(static raised => raised.Ability, OnAbilityTriggered);
        Hear<EventOnAbilityDestroyed>(static raised => raised.Ability, OnAbilityDestroyed);
        if (this is IAttackEvents blow)
            Hear<EventOnAbilityHit>(static raised => raised.Ability, blow.OnAbilityHit);
        if (this is IMoveAttackEvents way)
            Hear<EventOnMoveAbilityConsumed>(static raised => raised.Ability, way.OnMoveAbilityConsumed);
    }

    /// <summary>Only the events of the own ability.</summary>
    private void Hear<TEvent>(Func<TEvent, EntityRef> abilityOf, Action<TEvent> handler) where TEvent : SimulationEvent =>
        this.Listen<TEvent>(raised =>
        {
            if (AbilityActionRoot.EntityRefAreEqual(abilityOf(raised)))
                handler(raised);
        });
}
