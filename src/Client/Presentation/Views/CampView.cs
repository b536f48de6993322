using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Thornmaw.Vision;

namespace Thornmaw.Client;

/// <summary>Shows a camp's treasure: shut while its inhabitants stand, open when a team has taken it.</summary>
public unsafe class CampView : Behaviour, IPoolable
{
    private static readonly int hash_animOpen = Animator.Hash("Open");

    public EntityPrefabRoot entityPrefabRoot = null!;
    public Animator? chestAnimator;

    /// <summary>Bursts out of the chest and streams into the character that has taken the camp.</summary>
    public ParticleSystem? chestOpenParticleSystem;

    /// <summary>How strongly a particle is drawn to that character, by the seconds that it has left.</summary>
    public Curve buffParticleLerpCurve = Curve.Parse("0 1, 1 0");

    /// <summary>Glows while there is something to win.</summary>
    public ParticleSystem? chestActiveParticleSystem;

    public FogOfWarRevealer? fowRevealer;
    public AudioSource? RespawnAudio;
    public AudioSource? BuffAudio;

    /// <summary>False where the content of the camp, such as a health pot, has its own countdown.</summary>
    public bool showsTimer = true;

    private bool isRespawning;
    private bool isVisible;
    private EntityRef lastCaptor;

    /// <summary>Raised when the player's team gains or loses sight of the camp.</summary>
    public BrakkaAction<bool> OnVisionStateChanged { get; } = new();

    public EntityRef EntityRef => entityPrefabRoot.EntityRef;

    /// <summary>The countdown above the camp, which registers itself here.</summary>
    public CampUIBar? uiBar { get; set; }

    public bool IsActive => entityPrefabRoot.IsActive;

    public bool GetIsVisible() => isVisible;

    public void Activate()
    {
        Setup();
        ViewHelper.OnCampAdded.Invoke(this);
    }

    public void Deactivate() => lastCaptor = EntityRef.None;

    protected virtual void Setup()
    {
        var camp = Find();
        if (camp == null)
            return;
        fowRevealer?.Setup(camp->CampStatus.Team, camp->CampData.GetStatsForLevel(0).mobsMaxDistance.AsFloat);
        if (Looks.Of<CampDataAsset>(camp->CampData) is { } look)
        {
            if (chestOpenParticleSystem != null)
                chestOpenParticleSystem.StartColor = look.CampColor;
            if (chestActiveParticleSystem != null)
                chestActiveParticleSystem.StartColor = look.CampColor;
        }
        isVisible = false;
        OnVisionStateChanged.Invoke(false);
        // Players who join late find the chest as it is by now.
        isRespawning = camp->CampStatus.IsDead;
        RefreshVisibility(camp);
        ShowChest();
    }

    protected override void OnCreated()
    {
        entityPrefabRoot ??= GetComponent<EntityPrefabRoot>()!;
        chestAnimator ??= SceneObject.GetComponentInChildren<Animator>(includeInactive: true);
        this.Listen<EventOnCampCaptured>(Captured, Until.Destroyed);
        this.Listen<EventOnCampRespawn>(Respawned, Until.Destroyed);
        OnVisionStateChanged.AddListener(ShowVisuals);
    }

    protected override void OnDestroyed()
    {
        OnVisionStateChanged.RemoveListener(ShowVisuals);
    }

    protected override void OnFrame()
    {
        if (lastCaptor.TryGetPrefabInstance(out var captor))
            DrawParticlesTo(captor.Transform.Position + new Vector3(0, 0.5f, 0));
        var camp = Find();
        if (camp == null)
            return;
        if (camp->CampStatus.IsDead != isRespawning)
            FollowFrame(camp);
        RefreshVisibility(camp);
        uiBar.OrNothing()?.UpdateTimer(isRespawning && showsTimer ? (int)MathF.Ceiling(camp->CampStatus.RespawnTimer.AsFloat) : 0);
    }

    private bool Shows(EntityRef camp) => IsActive && camp == EntityRef;

    private Camp* Find() => LockstepGame.Frame is { } frame ? frame.GetCamp(EntityRef) : null;

    /// <summary>A capture is shown as soon as it is predicted. This corrects the view if the prediction was wrong.</summary>
    private void FollowFrame(Camp* camp)
    {
        (isRespawning, lastCaptor) = (camp->CampStatus.IsDead, EntityRef.None);
        chestOpenParticleSystem?.Stop();
        chestOpenParticleSystem?.Clear();
        ShowChest();
    }

    private void RefreshVisibility(Camp* camp)
    {
        var team = ViewHelper.localTeam;
        // Spectators without a team see every camp.
        var visible = team == Team.None
            ? LockstepGame.WatchingMatch
            : team == camp->CampStatus.Team || ((int)camp->CampStatus.visionFlag >> (int)team & 1) != 0;
        if (visible == isVisible)
            return;
        isVisible = visible;
        OnVisionStateChanged.Invoke(visible);
    }

    private void ShowVisuals(bool visible)
    {
        chestAnimator?.SceneObject.SetActive(visible);
        chestOpenParticleSystem?.SceneObject.SetActive(visible);
        chestActiveParticleSystem?.SceneObject.SetActive(visible);
        if (RespawnAudio != null)
            RespawnAudio.Enabled = visible;
        if (visible)
            ShowChest();
    }

    private void ShowChest()
    {
        chestAnimator?.SetBool(hash_animOpen, isRespawning);
        if (chestActiveParticleSystem == null || !chestActiveParticleSystem.SceneObject.ActiveInHierarchy)
            return;
        if (isRespawning)
            chestActiveParticleSystem.Stop();
        else
            chestActiveParticleSystem.Play();
    }

    private void Captured(EventOnCampCaptured captured)
    {
        if (!Shows(captured.Camp))
            return;
        isRespawning = true;
        lastCaptor = captured.killer;
        ShowChest();
        if (chestOpenParticleSystem is { SceneObject.ActiveInHierarchy: true })
            chestOpenParticleSystem.Play();
        if (!ViewHelper.IsLocalPlayer(lastCaptor))
            return;
        BuffAudio?.Play();
        var camp = Find();
        if (camp == null)
            return;
        PlayerTelemetry.Report("campCaptured",
            ("captorName", PlayerNames.Marked(LockstepGame.Frame!.GetCharacter(lastCaptor), ViewHelper.localPlayerView!.Name)),
            ("campTeam", camp->CampStatus.Team.ToString()), ("campType", camp->CampData.Type()));
    }

    private void Respawned(EventOnCampRespawn respawned)
    {
        if (!Shows(respawned.Camp))
            return;
        isRespawning = false;
        chestOpenParticleSystem?.Stop();
        ShowChest();
        if (RespawnAudio is { Enabled: true })
            RespawnAudio.Play();
    }

    private void DrawParticlesTo(Vector3 place)
    {
        if (chestOpenParticleSystem is not { SceneObject.ActiveInHierarchy: true } stream)
            return;
        if (stream.LocalSpace)
            place = stream.Transform.InverseTransformPoint(place);
        foreach (ref var particle in stream.Live)
            particle.Position = Vector3.Lerp(particle.Position, place, Math.Clamp(buffParticleLerpCurve.Evaluate(particle.Remaining), 0, 1));
    }
}
