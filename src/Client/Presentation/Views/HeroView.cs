using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a hero in its skin. The local player's view also directs the camera, the fog and the interface.</summary>
public sealed unsafe partial class HeroView : CharacterView
{
    /// <summary>Above the other heroes, so that players find themselves in a crowd, and below the marks of camera and mission.</summary>
    private const int OwnOrderOnMap = 15;

    /// <summary>The parent of the rig.</summary>
    public Transform? graphicsParent;

    /// <summary>The hero's icon on the map.</summary>
    public LockstepMappableCharacter? mappable;

    /// <summary>Hidden and shown with the rig.</summary>
    public SceneObject[] additionalVisionObjs = [];

    /// <summary>The ring on the ground, in the colour of the hero's side.</summary>
    public Projector? orientationRing;

    public Sequence? _respawnSequence;

    /// <summary>The sources of voice and music, which only the hero's own player hears.</summary>
    public AudioMapper? _audioMapper;

    /// <summary>Plays when the hero steps into brush.</summary>
    public AudioSource? RustleAudio;

    private readonly Dictionary<SkinDataAsset, SceneObject> _rigs = [];
    private GraphicsMap? graphicsMap;
    private Transform? targetLastFrame;
    private Routine? _leaving;
    private bool _isInBrush;

    /// <summary>The corpse has burst, and stays hidden until the hero comes back.</summary>
    private bool _hasVanished;

    public bool isLocalPlayer { get; private set; }
    public SkinDataAsset? SkinDataAsset { get; private set; }

    /// <summary>The hero's seat.</summary>
    public int PlayerRef { get; private set; } = -1;

    public string RelayPlayerID { get; private set; } = "";

    /// <summary>The hero's picture at the top of the screen, which registers itself here.</summary>
    public MatchInfoPortrait? infoPortrait { get; set; }

    /// <summary>Lets a hero that is alive at the end of the match cheer, or hang its head.</summary>
    public void ShowResult(bool won)
    {
        if (!IsDead)
            charcterViewAnimatorController?.TrySetTrigger(won ? "Win" : "Lose");
    }

    protected override void Setup()
    {
        _hasVanished = false;
        var hero = Find(EntityRef);
        var team = hero->CharacterStatus.Team;
        PlayerRef = hero->Player;
        RelayPlayerID = LockstepGame.LockstepPlayerToRelayPlayer?.Invoke(hero->Player)?.ActorNumber.ToString() ?? "";
        isLocalPlayer = LockstepGame.IsLocalPlayer(hero->Player);
        SceneObject.Name = PlayerNames.Of(hero);
        _audioMapper?.SetAudioListenerEnabled(isLocalPlayer);
        if (isLocalPlayer)
            Lead(team);
        ShowOnMap(hero);
        Dress(Looks.Of<SkinDataAsset>(hero->CharacterData), hero->DynamicBody.Shape.CircleRadius.AsFloat);
        if (isLocalPlayer && PlayerTelemetry.Counts(EntityRef))
            PlayerTelemetry.Enqueue("characterUsed", ("character", SkinDataAsset?.CatalogItem.ItemId));
        fowRevealer?.Setup(team, hero->CharacterData.GetStatsForLevel(0).ViewRange.AsFloat);
        TakeWalkType();
        (team == Team.Blue ? ViewHelper.blueHeroViews : ViewHelper.redHeroViews).Add(this);
        ShowRing(true);
    }

    protected override void UpdateLoop()
    {
        var hero = Find(EntityRef);
        if (hero == null)
            return;
        if (infoPortrait.IsAlive())
        {
            if (hero->CharacterStatus.IsDead)
                infoPortrait.SetTimer((int)MathF.Ceiling(hero->CharacterStatus.RespawnTimer.AsFloat));
            else
                infoPortrait.UpdateHealth(hero->CharacterStatus.Health.AsFloat, hero->CharacterData.MaxHealth(LockstepGame.Frame!, hero).AsFloat);
        }
        if (isLocalPlayer)
            MarkTarget(hero->Target);
        if (hero->VisionStatus.InBrush != _isInBrush)
        {
            _isInBrush = !_isInBrush;
            if (_isInBrush && IsVisible)
                RustleAudio?.Play();
        }
        if (!uiBar.IsAlive())
            return;
        uiBar.PlayerHidden = hero->VisionStatus.InBrush && hero->VisionStatus.RevealTimer <= 0;
        if (ViewHelper.localTeam == Team.None || ViewHelper.localTeam == hero->CharacterStatus.Team)
            uiBar.OnDinoSensed = hero->VisionStatus.NearSenseTingling;
    }

    protected override void VisionChanged(bool on)
    {
        base.VisionChanged(on);
        infoPortrait.OrNothing()?.SetVisible(on);
        // A corpse that has disappeared stays hidden when its place comes into sight again. One that still falls is seen.
        if (_hasVanished)
            graphicsMap?.SetMeshesEnabled(false);
        // Effects that began while the hero was hidden would only start now. Players do see what they learnt while they were dead.
        foreach (var effect in isLocalPlayer ? [] : additionalVisionObjs)
            effect.GetComponent<ParticleSystem>()?.Stop();
        ShowRing(on && !IsDead);
    }

    protected override void RunFatalityAsTarget(EventOnFatalityUsed fatality, Character* sender, Character* target, FatalityDataAsset look)
    {
        base.RunFatalityAsTarget(fatality, sender, target, look);
        if (fatality.Fatality.Asset?.specialDeathAnimation != true || deathParticlesEffect == null)
            return;
        deathParticlesEffect.Enabled = false;
        deathParticlesEffect.SetKiller(null);
    }

    protected override IEnumerator DespawnRoutine()
    {
        // The hero may come back in the very frame in which its fall ends.
        if (!IsDead)
            yield break;
        deathParticlesEffect?.RunKillEffect();
        yield return null;
        Vanish();
    }

    protected override void Unregister()
    {
        base.Unregister();
        ViewHelper.blueHeroViews.Remove(this);
        ViewHelper.redHeroViews.Remove(this);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        this.Listen<EventOnCharacterAppliedUpgrade>(AppliedUpgrade, Until.Destroyed);
        this.Listen<EventOnCharacterAssist>(OnCharacterAssist, Until.Destroyed);
    }

    /// <summary>From now on the match is seen from this hero.</summary>
    private void Lead(Team team)
    {
        ViewHelper.localPlayerView = this;
        ViewHelper.ChangeLocalTeam(team);
        CameraController.SetCameraTarget.Invoke(Transform);
        CameraController.playerDead = false;
        if (_audioMapper == null)
            return;
        AudioService.SetAudioSourceData(_audioMapper.GetAudioSourceData());
        AudioService.SetMusicSnapshots(_audioMapper.GetAudioMixerSnapshot(1), _audioMapper.GetAudioMixerSnapshot(2));
        AudioService.SetRunner(this);
    }

    private void ShowOnMap(Character* hero)
    {
        if (mappable == null)
            return;
        mappable.Icon = Looks.Of<SkinDataAsset>(hero->CharacterData)?.MapSprite_128;
        mappable.BackgroundColor = HealthBarHelper.ColorOf(this, hero);
        if (isLocalPlayer)
            mappable.SortOrder = OwnOrderOnMap;
    }

    private void Dress(SkinDataAsset? skin, float radius)
    {
        if (SkinDataAsset != null && SkinDataAsset != skin && _rigs.TryGetValue(SkinDataAsset, out var former))
            former.SetActive(false);
        SkinDataAsset = skin;
        if (skin?.GraphicPrefab == null)
            return;
        if (!_rigs.TryGetValue(skin, out var rig))
        {
            _rigs[skin] = rig = skin.GraphicPrefab.Instantiate(graphicsParent ?? Transform);
            if (skin.Body != "")
                rig.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)!.BodyName = skin.Body;
        }
        rig.SetActive(true);
        (characterGraphic, characterAnimator, SequenceController, TargetMap) = (rig, null, null, null);
        FindRig(rig);
        charcterViewAnimatorController?.Setup(characterAnimator, entityPrefabRoot);
        graphicsMap = rig.GetOrAddComponent<GraphicsMap>();
        graphicsMap.AddGraphicObjs(additionalVisionObjs.Except(graphicsMap.gameObjs).ToArray());
        graphicsMap.SetGraphicsEnabled(visionHandler?.GetIsShowing != false);
        if (visionHandler != null)
            visionHandler.graphicsMap = graphicsMap;
        MainRenderer = graphicsMap.skinMeshses.MaxBy(surface => surface.Bounds.Size.LengthSquared());
        if (MainRenderer != null)
            deathParticlesEffect?.SetTarget(MainRenderer);
        entityPrefabRoot.InterpolateRotationSpeed = skin.RotationLerpRatio;
        ui_Offset.Y = skin.healthBarHeightOffset;
        if (orientationRing != null)
            orientationRing.Size = new(radius * 2.6f);
    }

    private void ShowRing(bool shown)
    {
        if (orientationRing == null)
            return;
        orientationRing.Enabled = shown && IsVisible;
        var hero = Find(EntityRef);
        if (hero != null)
            orientationRing.Color = HealthBarHelper.ColorOf(this, hero);
    }

    private void MarkTarget(EntityRefContainer target)
    {
        // A target that has slipped into brush or has fallen is no longer marked.
        var place = !target.IsNull && target.Ref.TryGetCharacterView(out var view) && view is { IsVisible: true, IsDead: false } ? view.Transform : null;
        if (place == targetLastFrame)
            return;
        targetLastFrame = place;
        AttackTargetReticle.SetAttackTarget.Invoke(place);
    }

    private void AppliedUpgrade(EventOnCharacterAppliedUpgrade upgrade)
    {
        if (!Shows(upgrade.Character) || !uiBar.IsAlive())
            return;
        var hero = Find(EntityRef);
        if (hero != null)
            uiBar.OnLevelUp(hero->CharacterStatus.Stats.Level + 1);
    }

    private void OnCharacterAssist(EventOnCharacterAssist assist)
    {
        if (Shows(assist.Character) && PlayerTelemetry.Counts(EntityRef))
            PlayerTelemetry.Enqueue("playerAssist", ("assistor", ItemIdOf(EntityRef)), ("killed", ItemIdOf(assist.killed)));
    }

    private static string? ItemIdOf(EntityRef entity)
    {
        var character = Find(entity);
        return character == null ? null : Looks.Of<CharacterDataAsset>(character->CharacterData)?.CatalogItem.ItemId;
    }
}
