using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Shows the killstreak's button while the player has one: how far it has charged, that it can be pressed, and how long a
/// call still lasts.
/// </summary>
public sealed unsafe class KillstreakButtonCanvasGroupHandler : CanvasGroupHandler
{
    private static readonly Color RunningColor = new(200 / 255f, 200 / 255f, 200 / 255f);
    private static readonly Color RestingColor = RunningColor.WithAlpha(128 / 255f);

    public Sprite? killstreakButtonDisabled;

    /// <summary>The button's background while a call runs.</summary>
    public Sprite? killstreakButtonEnabled;

    public Image? killstreakButton;
    public Image? killstreakIcon;

    /// <summary>Fills with the charge.</summary>
    public Image? percentImage;

    /// <summary>Draws the eye to the button.</summary>
    public SceneObject? over;

    public Text? timeText;

    private CanvasGroupState activeState;
    private readonly CanvasGroupState inactiveState;
    private float timeRemaining;
    private int shownSeconds;
    private bool timerIsRunning;
    private bool isLoaded;
    private bool _isUpToDate;

    public void ShowOver(bool enable) => over.OrNothing()?.SetActive(enable);

    protected override CanvasGroupState ModifyState(CanvasGroupState state, bool active) => state.With(active ? activeState : inactiveState);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventKillstreakChargeEvent>(OnChargeKillstreak);
        this.Listen<EventKillstreakSpawnedEvent>(EnableButton);
        this.Listen<EventKillstreakDestroyedEvent>(DisableButton);
        LoadButton();
        OnHandlerStateChanged();
    }

    protected override void OnFrame()
    {
        // When the interface loads before the match, OnEnabled has found no killstreak yet.
        if (!isLoaded && LockstepGame.Running)
        {
            LoadButton();
            OnHandlerStateChanged();
        }
        if (m_active && !_isUpToDate && !PlayerAFKUI.IsCatchingUp)
            RecallCharge();
        CheckCooldown();
    }

    private void LoadButton()
    {
        if (percentImage != null)
            percentImage.FillAmount = 0;
        m_active = _isUpToDate = false;
        isLoaded = LockstepGame.Running;
        if (LockstepGame.WatchingMatch || LockstepGame.Frame?.RuntimeConfig is not { HasKillstreaks: true } config)
            return;
        // In a room, the player has announced the chosen killstreak there. Without a room, and in a mission, the match's own
        // setup names it.
        var id = MatchServices.Relay is { InRoom: true } relay && !config.isCampaignEnabled
            ? relay.LocalPlayer.CustomProperties.GetValueOrDefault(KillstreakDataAsset.RelayCustomPropertyKey) as string
            : ViewHelper.GetLocalRuntimePlayer()?.KillstreakData.Guid;
        if (string.IsNullOrEmpty(id))
            return;
        if (Resources.Load<KillstreakDataAsset>("looks/" + id) is not { } killstreak)
        {
            Log.Error($"Could not find Data for killstreak '{id}' in Game Data");
            return;
        }
        if (killstreakIcon != null && killstreak.buttonSprite != null)
            killstreakIcon.Sprite = killstreak.buttonSprite;
        m_active = true;
        activeState = new(1, false, false, false);
    }

    /// <summary>A player who has rejoined has missed the events.</summary>
    private void RecallCharge()
    {
        var killstreaks = LockstepGame.Frame!.GetAllKillstreaks();
        while (killstreaks.Next())
        {
            var killstreak = killstreaks.Current;
            if (!ViewHelper.IsLocalPlayer(killstreak->owner))
                continue;
            _isUpToDate = true;
            ShowCharge(killstreak);
            if (killstreak->killstreakState.active)
                ShowCall(killstreak->killstreakState.durationTimer.AsFloat);
            return;
        }
    }

    private void OnChargeKillstreak(EventKillstreakChargeEvent charged)
    {
        if (m_active && ViewHelper.IsLocalPlayer(charged.owner))
            ShowCharge(LockstepGame.Frame!.GetKillstreak(charged.killstreak));
    }

    private void ShowCharge(Killstreak* killstreak)
    {
        // Not taken from the events: those of a tick arrive newest first, so the last one would show an older charge.
        var charge = killstreak->killstreakBehaviour.ReadMeter(LockstepGame.Frame!, killstreak);
        var isCharged = charge.isCharged;
        if (percentImage != null)
            percentImage.FillAmount = charge.normalizedMeterValue.AsFloat;
        if (activeState.interactible == isCharged)
            return;
        activeState = activeState with { interactible = isCharged, blocksRaycasts = isCharged };
        ShowOver(isCharged);
        OnHandlerStateChanged();
    }

    private void EnableButton(EventKillstreakSpawnedEvent called)
    {
        if (!ViewHelper.IsLocalPlayer(called.owner))
            return;
        var killstreak = LockstepGame.Frame!.GetKillstreak(called.killstreak);
        ShowCall(killstreak == null ? 0 : killstreak->killstreakBehaviour.duration.AsFloat);
    }

    private void ShowCall(float seconds)
    {
        Show(killstreakButtonEnabled, RunningColor);
        (timeRemaining, timerIsRunning) = (seconds, true);
    }

    private void DisableButton(EventKillstreakDestroyedEvent ended)
    {
        if (!ViewHelper.IsLocalPlayer(ended.owner))
            return;
        Show(killstreakButtonDisabled, RestingColor);
        ShowOver(false);
        timeRemaining = 0;
    }

    private void Show(Sprite? background, Color disabled)
    {
        if (killstreakButton == null)
            return;
        if (background != null)
            killstreakButton.Sprite = background;
        if (killstreakButton.GetComponent<Selectable>() is { } selectable)
            selectable.Colors = selectable.Colors with { DisabledColor = disabled };
    }

    private void CheckCooldown()
    {
        if (!timerIsRunning)
            return;
        timeRemaining = float.Max(timeRemaining - Clock.FrameTime, 0);
        timerIsRunning = timeRemaining > 0;
        var seconds = timerIsRunning ? (int)(timeRemaining + 1) : 0;
        if (timeText == null || seconds == shownSeconds)
            return;
        shownSeconds = seconds;
        timeText.Value = timerIsRunning ? $"{seconds / 60:00}:{seconds % 60:00}" : "";
    }
}

/// <summary>A plain sign of the charge, for a canvas group of its own.</summary>
public sealed unsafe class KillstreakButtonUICharger : Behaviour
{
    public Image? killstreakIcon;
    public Image? percentImage;
    public CanvasGroup? killstreakCanvasGroup;

    protected override void OnEnabled()
    {
        if (LockstepGame.WatchingMatch)
            return;
        this.Listen<EventKillstreakChargeEvent>(OnChargeKillstreak);
        (killstreakCanvasGroup!.Interactable, killstreakCanvasGroup.BlocksRaycasts) = (false, false);
        percentImage!.FillAmount = 0;
    }

    private void OnChargeKillstreak(EventKillstreakChargeEvent charged)
    {
        var owner = LockstepGame.Frame is { } frame ? frame.GetCharacter(charged.owner) : null;
        if (owner == null || !LockstepGame.IsLocalPlayer(owner->Player))
            return;
        var isReady = killstreakCanvasGroup!.Alpha > 0 && charged.chargeData.isCharged;
        (killstreakCanvasGroup.Interactable, killstreakCanvasGroup.BlocksRaycasts) = (isReady, isReady);
        percentImage!.FillAmount = charged.chargeData.normalizedMeterValue.AsFloat;
    }
}
