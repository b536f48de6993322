using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>One part of how an ability looks: a graphic before or after it strikes, and a sequence of its user.</summary>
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

    /// <summary>Whether the graphic shows after the trigger, not before it.</summary>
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

    /// <summary>Updates the graphic to the ability's present state.</summary>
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

    /// <summary>Puts the graphic where the ability strikes, and leaves it there however the ability's entity moves.</summary>
    protected void PutOnGround()
    {
        Graphic!.Transform.SetParent(AbilityActionRoot.Transform.Parent);
        Graphic.Transform.Position = _abilityResources.EndPosition.ToWorld();
    }

    /// <summary>Never at once: a tick's newest events come first, and hits from the last moment may still follow.</summary>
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
        // An ability that was only predicted disappears without an event.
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

    /// <summary>Listens only to the events of this action's ability.</summary>
    private void Hear<TEvent>(Func<TEvent, EntityRef> abilityOf, Action<TEvent> handler) where TEvent : SimulationEvent =>
        this.Listen<TEvent>(raised =>
        {
            if (AbilityActionRoot.EntityRefAreEqual(abilityOf(raised)))
                handler(raised);
        });
}
