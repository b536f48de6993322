using System.Globalization;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The pre-match screen: the player's group on its stage, the owned skins, and how far matchmaking has come.</summary>
public sealed partial class PlayerMatchupStateView : WindowView
{
    private const string SlideInTrigger = "SlideIn";
    private const string SlideOutTrigger = "SlideOut";

    /// <summary>The player's own seat comes first.</summary>
    public List<PlayerVisualizerSlot> GroupPlayerVisualizerSlots = [];

    public SkinPages Skins = null!;
    public Text StatusText = null!;
    public SceneObject Timer = null!;
    public Text CountDownTimer = null!;
    public Slider ProgressBar = null!;
    public float ProgressBarMax = 3;

    /// <summary>How much of the bar fills in a second.</summary>
    public float ProgressBarSpeed = 0.075f;

    public Button LeaveButton = null!;
    public Button ReadyButton = null!;
    public Button UnreadyButton = null!;
    public Button InfoButton = null!;

    /// <summary>Holds everything with which the player chooses.</summary>
    public CanvasGroup Choice = null!;

    /// <summary>Hidden from spectators.</summary>
    public List<SceneObject> PlayersOnly = [];

    public SceneObject WatcherNotice = null!;

    public SceneObject InfoPanel = null!;
    public Animator InfoPanelAnimator = null!;
    public Button InfoPanelReadyButton = null!;
    public Button InfoPanelCloseButton = null!;
    public List<AbstractSkinUILoader> SelectedSkinUILoaders = [];

    /// <summary>While true, the ready buttons stay as they are.</summary>
    private bool _readyButtonState;

    private float _progress;
    private Routine? _closingInfo;

    static PlayerMatchupStateView() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>The view that was created last.</summary>
    public static PlayerMatchupStateView? Instance { get; private set; }

    /// <summary>Resets the screen to what it shows before the first news from matchmaking.</summary>
    public void Reset(bool isSpectator)
    {
        foreach (var slot in GroupPlayerVisualizerSlots)
            slot.Show(null, null, isReady: false);
        foreach (var part in PlayersOnly)
            part.SetActive(!isSpectator);
        HideSquadUI();
        _readyButtonState = false;
        WatcherNotice.SetActive(isSpectator);
        InfoPanel.SetActive(false);
        SetStatusText(isSpectator ? "Watching" : "");
        SetTimer(-1);
        (ProgressBar.MaxValue, ProgressBar.Value, _progress) = (ProgressBarMax, 0, 0);
    }

    /// <summary>Fills a seat of the group; see <see cref="PlayerVisualizerSlot.Show"/>.</summary>
    public void UpdateCharacterUI(int seat, string? name, SkinDataAsset? skin, bool isReady)
    {
        if (seat < GroupPlayerVisualizerSlots.Count)
            GroupPlayerVisualizerSlots[seat].Show(name, skin, isReady);
        else
            Log.Error($"Ignoring player {seat} because out of range");
    }

    public void SetReadyButtonState(bool taken)
    {
        if (_readyButtonState)
            return;
        ReadyButton.Label = InfoPanelReadyButton.Label = taken ? "Taken" : "Ready";
        ReadyButton.Interactable = InfoPanelReadyButton.Interactable = !taken;
    }

    public void SetStatusText(string text) => StatusText.Value = text;

    /// <summary>A negative number hides the countdown.</summary>
    public void SetTimer(int seconds)
    {
        Timer.SetActive(seconds >= 0);
        CountDownTimer.Value = seconds.ToString("00", CultureInfo.InvariantCulture);
    }

    /// <summary>The bar moves there at its own speed, and never back.</summary>
    public void SetProgressBar(float progress) => _progress = Math.Max(_progress, progress);

    public void SlideIn()
    {
        _closingInfo?.Stop();
        InfoPanel.SetActive(true);
        InfoPanelAnimator.ResetTrigger(SlideOutTrigger);
        InfoPanelAnimator.SetTrigger(SlideInTrigger);
    }

    public void SlideOut()
    {
        const float SlideSeconds = 0.16f;
        if (!InfoPanel.ActiveSelf || _closingInfo is { IsRunning: true })
            return;
        InfoPanelAnimator.ResetTrigger(SlideInTrigger);
        InfoPanelAnimator.SetTrigger(SlideOutTrigger);
        _closingInfo = Delay(SlideSeconds, () => InfoPanel.SetActive(false));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Instance = this;
        Listen(InfoButton.OnClick, SlideIn, Until.Destroyed);
        Listen(InfoPanelCloseButton.OnClick, SlideOut, Until.Destroyed);
    }

    protected override void OnFrame() => ProgressBar.Value = Blend.MoveTowards(ProgressBar.Value, _progress, ProgressBarSpeed * Clock.FrameTime);
}
