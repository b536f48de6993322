using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Thornmaw.Vision;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Shows a character of the match: its body, its blows, what is done to it, its death and its return. It stands beside the
/// view's root and sets itself up anew for every character that a pooled copy is used for.
/// </summary>
public unsafe partial class CharacterView : Behaviour, IPoolable
{
    /// <summary>Seconds after a respawn in which its sound may start: the character comes into sight a moment later.</summary>
    private const float RespawnSoundDelay = 0.5f;

    public EntityPrefabRoot entityPrefabRoot = null!;

    /// <summary>Found below the graphic when not set.</summary>
    public Animator? characterAnimator;

    public CharacterViewAnimatorController? charcterViewAnimatorController;

    /// <summary>The visible rig.</summary>
    public SceneObject? characterGraphic;

    /// <summary>Where the bar floats: to the right and up, in metres.</summary>
    public Vector2 ui_Offset = new(0, 3);

    public CharacterWalkType WalkType = CharacterWalkType.Default;
    public SequenceController? SequenceController;
    public TargetMap? TargetMap;
    public CharacterViewVisionHandler? visionHandler;
    public FogOfWarRevealer? fowRevealer;
    public AudioSource? RespawnAudio;
    public bool flashBarsOnDamage;

    private Routine? despawnHandle;
    private double _respawnHeardUntil;
    private bool _isSetUp;
    private Team _side;
    private Color _sideColor;
    private SceneObject? _painted;

    public EntityRef EntityRef => entityPrefabRoot.EntityRef;
    public Vector2 UI_Offset => ui_Offset;

    /// <summary>The rig's main surface. The effects of a death burst out of it, and fly to that of the killer.</summary>
    public Renderer? MainRenderer { get; protected set; }

    /// <summary>The bar above the character, which registers itself here.</summary>
    public EntityUIBar? uiBar { get; set; }

    public DeathParticlesEffect? deathParticlesEffect { get; private set; }

    /// <summary>Whether the character is shown as dead.</summary>
    public bool IsDead { get; protected set; }

    /// <summary>The pool asks every part of a view whether the view is in use.</summary>
    public bool IsActive => entityPrefabRoot.IsActive;

    /// <summary>Whether the player's team sees the character.</summary>
    public bool IsVisible => visionHandler?.GetIsShowing != false;

    public static GameState GetLockstepGameState() => LockstepGame.Frame is { } frame ? frame.Global->GameController.State : GameState.Setup;

    public void Activate() => TrySetUp();

    public void Deactivate()
    {
        if (!_isSetUp)
            return;
        _isSetUp = false;
        Unregister();
    }

    /// <summary>Called by the rig's animator when the death has been played and the body may disappear.</summary>
    public void OnDespawn() => this.RestartCoroutine(DespawnRoutine(), ref despawnHandle);

    /// <summary>Runs for each character that the view is used for, once the match is under way.</summary>
    protected virtual void Setup()
    {
        FindRig(characterGraphic);
        charcterViewAnimatorController?.Setup(characterAnimator, entityPrefabRoot);
        MainRenderer ??= characterGraphic?.GetComponentInChildren<MeshRenderer>(includeInactive: true);
        // The effects of a death come from the whole body of a creature, but from the foot of a building.
        if (SequenceController != null)
            deathParticlesEffect?.SetTarget(MainRenderer);
        var character = Find(EntityRef);
        if (character != null)
            fowRevealer?.Setup(character->CharacterStatus.Team, character->CharacterData.GetStatsForLevel(0).ViewRange.AsFloat);
        TakeWalkType();
    }

    protected virtual void UpdateLoop() { }

    /// <summary>The colour of collars, armbands and crystals.</summary>
    protected virtual Color SideColor(Character* character) => HealthBarHelper.ColorOf(this, character);

    protected virtual void VisionChanged(bool on) => uiBar.OrNothing()?.VisionChange(on);

    protected virtual void RunFatalityAsSender(EventOnFatalityUsed fatality, Character* target, FatalityDataAsset look) =>
        PlayFatality(target, fatality.Target, IsBeast(target) && look.GotHit_Alt != null ? look.Attack_Alt : look.Attack);

    protected virtual void RunFatalityAsTarget(EventOnFatalityUsed fatality, Character* sender, Character* target, FatalityDataAsset look) =>
        PlayFatality(sender, fatality.Sender, IsBeast(target) && look.GotHit_Alt != null ? look.GotHit_Alt : look.GotHit);

    protected virtual void Death(EventOnCharacterDeath death)
    {
        IsDead = true;
        deathParticlesEffect?.SetKiller(((EntityRef)death.Sender).TryGetCharacterView(out var killer) && killer is HeroView ? killer.MainRenderer : null);
        fowRevealer?.TurnOff();
        // A rig that can fall calls OnDespawn itself, at the end of its animation.
        if (characterAnimator?.HasParameter(IsDeadParameter) != true)
            OnDespawn();
    }

    protected virtual IEnumerator DespawnRoutine()
    {
        deathParticlesEffect?.RunKillEffect();
        yield return null;
        characterGraphic?.SetActive(false);
    }

    /// <param name="respawn">Null when the death was only predicted and is taken back.</param>
    protected virtual void Respawn(EventOnCharacterRespawn? respawn)
    {
        IsDead = false;
        if (respawn != null)
            BrakkaEntityPrefabViewUpdater.Put(entityPrefabRoot);
        this.TryStopCoroutine(ref despawnHandle);
        characterGraphic?.SetActive(true);
        var character = Find(EntityRef);
        if (character != null && character->CharacterData.SubType() == CharacterSubType.PetMob)
            HealthBarDrawer.OnPetRespawned.Invoke(uiBar, this);
        if (IsVisible && TargetMap?.Targets.GetValueOrDefault(EffectTarget.None) is { } point)
            point.SceneObject.SetActive(true);
        fowRevealer?.TurnOn();
        charcterViewAnimatorController?.SetWalkType(WalkType);
        if (respawn != null && RespawnAudio != null)
            _respawnHeardUntil = Clock.Now + RespawnSoundDelay;
    }

    protected static Character* Find(EntityRef entity) => LockstepGame.Frame is { } frame ? frame.GetCharacter(entity) : null;

    /// <summary>Takes what the view needs from a rig, unless the template names it.</summary>
    protected void FindRig(SceneObject? rig)
    {
        if (rig == null)
            return;
        characterAnimator = characterAnimator.OrNothing() ?? rig.GetComponentInChildren<Animator>(includeInactive: true);
        SequenceController = SequenceController.OrNothing() ?? rig.GetComponentInChildren<SequenceController>(includeInactive: true);
        TargetMap = TargetMap.OrNothing() ?? rig.GetComponentInChildren<TargetMap>(includeInactive: true);
        SequenceController?.SetAnimator(characterAnimator);
    }

    protected void TakeWalkType()
    {
        if (SequenceController == null)
            return;
        SequenceController.SetAudioRootTransform(GetComponent<AudioMapper>()?.Transform ?? Transform);
        WalkType = SequenceController.WalkType;
        charcterViewAnimatorController?.SetWalkType(WalkType);
    }

    protected override void OnCreated()
    {
        deathParticlesEffect = SceneObject.GetComponentInChildren<DeathParticlesEffect>(includeInactive: true);
        ListenToMatch();
        visionHandler?.OnVisionStateChanged.AddListener(VisionChanged);
    }

    protected override void OnFrame()
    {
        TrySetUp();
        if (!_isSetUp)
            return;
        FollowLife();
        if (Clock.Now < _respawnHeardUntil && IsVisible)
        {
            _respawnHeardUntil = 0;
            RespawnAudio!.Play();
        }
        FollowSide();
        WearSideColor();
        UpdateLoop();
    }

    protected override void OnLateFrame()
    {
        if (LockstepGame.Running)
            TelemetryService.Instance?.TelemetryBatchProcessor(EntityRef);
    }

    protected override void OnDestroyed()
    {
        visionHandler?.OnVisionStateChanged.RemoveListener(VisionChanged);
        if (_isSetUp)
            Unregister();
    }

    /// <summary>The view no longer shows anybody.</summary>
    protected virtual void Unregister()
    {
        if (ViewHelper.EntityRefToCharacterView.GetValueOrDefault(EntityRef) == this)
            ViewHelper.EntityRefToCharacterView.Remove(EntityRef);
    }

    private void TrySetUp()
    {
        if (_isSetUp || GetLockstepGameState() == GameState.Setup || Find(EntityRef) == null)
            return;
        _isSetUp = true;
        IsDead = false;
        characterGraphic?.SetActive(true);
        Setup();
        _side = Find(EntityRef)->CharacterStatus.Team;
        visionHandler?.Refresh();
        ViewHelper.EntityRefToCharacterView[EntityRef] = this;
        ViewHelper.OnCharacterAdded.Invoke(this);
        // The bar and the portrait have only just been created, and don't know yet that the character is hidden.
        if (!IsVisible)
            VisionChanged(false);
    }

    /// <summary>A death is shown as soon as it is predicted. This corrects the view if the prediction was wrong.</summary>
    private void FollowLife()
    {
        var character = Find(EntityRef);
        if (character == null || character->CharacterStatus.IsDead == IsDead)
            return;
        if (IsDead)
            Respawn(null);
        else
            ShowAsDead();
    }

    /// <summary>Shows the character as dead without playing the death, as for players who join late.</summary>
    protected virtual void ShowAsDead()
    {
        IsDead = true;
        fowRevealer?.TurnOff();
        characterGraphic?.SetActive(false);
    }

    /// <summary>A boss that is tamed lifts the fog for its new team.</summary>
    private void FollowSide()
    {
        var character = Find(EntityRef);
        if (character != null && character->CharacterStatus.Team != _side)
            fowRevealer?.ChangeFaction(_side = character->CharacterStatus.Team);
    }

    // The colour may change: it depends on the player's team, and a tamed boss can change sides.
    private void WearSideColor()
    {
        var character = Find(EntityRef);
        if (character == null || characterGraphic == null)
            return;
        var color = SideColor(character);
        if (color == _sideColor && characterGraphic == _painted)
            return;
        (_sideColor, _painted) = (color, characterGraphic);
        SidePaint.Apply(characterGraphic, color);
    }

    private void PlayFatality(Character* partner, EntityRef partnerEntity, Sequence? sequence)
    {
        if (partner == null)
            SequenceController?.Play(sequence, SceneObject, null);
        else if (partnerEntity.TryGetCharacterView(out var view))
            SequenceController?.Play(sequence, SceneObject, view.SceneObject);
    }

    private static bool IsBeast(Character* character) =>
        character != null && Looks.Of<CharacterDataAsset>(character->CharacterData)?.CatalogItem.Tags.Contains("dinosaur") == true;
}
