using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Shows a live ability: a warning while it winds up, then what it does, and for charges and jumps how they end. Other teams
/// see only what the match lets them see.
/// </summary>
public unsafe class AbilityView : Behaviour, IPoolable
{
    /// <summary>Metres from the middle of a body to where a shot enters it.</summary>
    private const float BodyRadius = 0.6f;

    private static readonly int animHash_OnHit = Animator.Hash("OnHit");
    private static readonly int animHash_Despawn = Animator.Hash("Despawn");

    /// <summary>Graphics are one metre wide in their template, and become as large as what the ability strikes.</summary>
    public bool ScaleWithAbility = true;

    public SceneObject? warnGraphic;

    /// <summary>The graphic lies where the ability will strike, in place of moving with it.</summary>
    public bool _spawnWarnAtTarget;

    public SceneObject? activatedGraphic;
    public bool _spawnActivatedAtTarget;

    /// <summary>The end of a charge or jump.</summary>
    public SceneObject? consumedGraphic;

    public bool _spawnConsumedAtTarget;

    /// <summary>Seconds that the view stays after its ability.</summary>
    public float DelayAfterConsume;

    /// <summary>A longer sound that begins with each state.</summary>
    public WorldAudioFX? _worldAudioFX;

    public SceneObject? OnHitFXPrefab;

    /// <summary>The part that flies, if any. Its hits show on the body that it strikes, not on the ground below.</summary>
    public Transform? Shot;

    /// <summary>Seconds between two effects of hits: some areas strike in every tick.</summary>
    public float HitPause;

    /// <summary>When there is one, it calls <see cref="SpawnOnHitFX"/> and <see cref="Despawn"/>.</summary>
    public Animator? abilityAnimator;

    private protected EntityPrefabRoot entityPrefabRoot = null!;

    private CreateTimedPrefabEffect? _timedEffect;
    private double _lingersUntil;
    private long _endedInFrame = -1;
    private double _nextHit;
    private EntityRef _victim;
    private Vector3 _endPosition;
    private float abilityScale = 1;
    private bool isVisible;

    public bool IsActive { get; private set; }

    /// <summary>Effects that the view leaves behind appear here.</summary>
    public Transform ScaleTrans => warnGraphic?.Transform ?? activatedGraphic?.Transform ?? Transform;

    public virtual void Activate()
    {
        var ability = Find();
        if (ability == null)
            return;
        (IsActive, _lingersUntil, _nextHit) = (true, 0, 0);
        entityPrefabRoot.SlidesBetweenTicks = ability->AbilityData is not AOEAbilityData;
        abilityScale = ability->AbilityData is KillstreakAbilityData shot
            ? 2 * shot.effectRadius.AsFloat
            : ability->AbilityData.GetStatsForLevel(0).ShapeConfig?.CircleRadius.AsFloat ?? 1;
        SetTriggeredState(ability);
    }

    public virtual void Deactivate()
    {
        IsActive = false;
        HideAll();
    }

    /// <summary>Shows the graphic of what the ability is doing now.</summary>
    public void SetTriggeredState(Ability* ability)
    {
        _endPosition = ability->AbilityResources.EndPosition.ToWorld();
        // An area may jump to its user as it strikes, and views are placed only after the events have been heard.
        if (ability->AbilityData is AOEAbilityData)
            Transform.Position = ability->Transform2D.Position.ToWorld();
        HideAll();
        isVisible = IsVisible(ability);
        if (isVisible)
            Show(ability);
        if (_worldAudioFX != null)
            PlayWorldSound(_worldAudioFX);
    }

    public bool IsVisible() => IsVisible(Find());

    /// <summary>Shows the effect of a hit where it happens.</summary>
    public void SpawnOnHitFX()
    {
        if (OnHitFXPrefab == null || Clock.Now < _nextHit)
            return;
        _nextHit = Clock.Now + HitPause;
        var pose = entityPrefabRoot.transformTarget.OrNothing() ?? Transform;
        var effect = PoolController.SpawnInstance(OnHitFXPrefab, entityPrefabRoot.Transform.Parent);
        (effect.Transform.Position, effect.Transform.Rotation) = (Shot == null ? pose.Position : PlaceOfHit(Shot.Position), pose.Rotation);
        effect.Transform.LocalScale = new(ScaleWithAbility ? abilityScale : 1);
        PoolController.SetInstanceActive(effect, true);
    }

    /// <summary>Ends the view, whether its ability lives or not.</summary>
    public void Despawn()
    {
        (IsActive, _endedInFrame) = (false, Clock.FrameCount);
        PoolController.DespawnInstance(SceneObject);
    }

    protected virtual void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (IsOwn(triggered.Ability) && Find() is var ability && ability != null)
            SetTriggeredState(ability);
    }

    protected virtual void OnAbilityHit(EventOnAbilityHit hit)
    {
        // A tick's newest events come first, so the ability may have ended already when its hit is reported.
        if (entityPrefabRoot.EntityRef != (EntityRef)hit.Ability || !(IsActive || _endedInFrame == Clock.FrameCount) || !isVisible)
            return;
        _victim = hit.entityHit;
        if (abilityAnimator == null)
            SpawnOnHitFX();
        else
            Trigger(animHash_OnHit);
    }

    protected virtual void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed)
    {
        // A charge or jump has shown its end already.
        if (!IsOwn(destroyed.Ability) || consumedGraphic != null)
            return;
        if (abilityAnimator == null)
            EndAfterDelay();
        else
            Trigger(animHash_Despawn);
    }

    protected override void OnCreated()
    {
        entityPrefabRoot = GetComponent<EntityPrefabRoot>()!;
        _timedEffect = GetComponent<CreateTimedPrefabEffect>();
        // Added once for all uses of the pooled view, because changing the list of listeners allocates memory.
        this.Listen<EventOnAbilityTriggered>(OnAbilityTriggered, Until.Destroyed);
        this.Listen<EventOnMoveAbilityConsumed>(OnMoveAbilityConsumed, Until.Destroyed);
        this.Listen<EventOnAbilityHit>(OnAbilityHit, Until.Destroyed);
        this.Listen<EventOnAbilityDestroyed>(OnAbilityDestroyed, Until.Destroyed);
    }

    protected override void OnFrame()
    {
        if (_lingersUntil > 0 && Clock.Now >= _lingersUntil)
            Despawn();
        if (!IsActive || _lingersUntil > 0)
            return;
        var ability = Find();
        if (ability == null)
        {
            // Not every end raises an event: a killstreak may clear its shots away, or the ability was only predicted.
            EndAfterDelay();
            return;
        }
        if (IsVisible(ability) == isVisible)
            return;
        isVisible = !isVisible;
        HideAll();
        if (isVisible)
            Show(ability);
    }

    private bool IsVisible(Ability* ability) => AbilitySight.IsVisible(ability) && !IsStranded(ability);

    /// <summary>When the match is over, shots in flight never arrive, and nothing that winds up strikes any more.</summary>
    private bool IsStranded(Ability* ability) =>
        ability != null && CharacterView.GetLockstepGameState() == GameState.Ended && (Shot != null || !ability->AbilityResources.HasTriggered);

    // The match lets a shot strike as soon as its circle touches another, which may be two metres away from the body.
    private Vector3 PlaceOfHit(Vector3 shot)
    {
        if (!_victim.TryGetPrefabInstance(out var victim))
            return shot;
        var way = (victim.Transform.Position with { Y = shot.Y }) - shot;
        return shot + way * MathF.Max(1 - BodyRadius / MathF.Max(way.Length(), 0.01f), 0);
    }

    private bool IsOwn(EntityRef ability) => IsActive && entityPrefabRoot.EntityRef == ability;

    private void OnMoveAbilityConsumed(EventOnMoveAbilityConsumed consumed)
    {
        if (!IsOwn(consumed.Ability))
            return;
        HideAll();
        if (isVisible && consumedGraphic != null)
            Place(consumedGraphic, _spawnConsumedAtTarget);
        EndAfterDelay();
    }

    private void Show(Ability* ability)
    {
        var (graphic, atTarget) = ability->AbilityResources.HasTriggered ? (activatedGraphic, _spawnActivatedAtTarget) : (warnGraphic, _spawnWarnAtTarget);
        if (ScaleWithAbility && AbilityScale.Apply(ability, graphic))
            _timedEffect?.ScaleAndEnable();
        if (ScaleWithAbility)
            AbilityScale.Apply(ability, consumedGraphic);
        if (graphic != null)
            Place(graphic, atTarget);
    }

    private void Place(SceneObject graphic, bool atTarget)
    {
        if (atTarget)
        {
            graphic.Transform.SetParent(entityPrefabRoot.Transform.Parent);
            graphic.Transform.Position = _endPosition;
        }
        graphic.SetActive(true);
    }

    private void HideAll()
    {
        warnGraphic.OrNothing()?.SetActive(false);
        activatedGraphic.OrNothing()?.SetActive(false);
        consumedGraphic.OrNothing()?.SetActive(false);
    }

    private void PlayWorldSound(WorldAudioFX template)
    {
        var sound = template.RecycleOnDisable ? PoolController.SpawnInstance(template.SceneObject) : template.SceneObject.Instantiate();
        (sound.Transform.Position, sound.Transform.Rotation) = (Transform.Position, Transform.Rotation);
        sound.SetActive(true);
    }

    private void EndAfterDelay()
    {
        if (DelayAfterConsume > 0)
            _lingersUntil = Clock.Now + DelayAfterConsume;
        else
            Despawn();
    }

    private void Trigger(int trigger)
    {
        abilityAnimator!.ResetTrigger(trigger);
        abilityAnimator.SetTrigger(trigger);
    }

    private protected Ability* Find() => LockstepGame.Frame is { } frame ? frame.GetAbility(entityPrefabRoot.EntityRef) : null;
}
