using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>What the interface of the match shows.</summary>
public enum UIState
{
    InGame = 0,
    Dead = 1,
    Replay = 2,
    Over = 3,
}

/// <summary>The root of the match's interface. Other classes control it through its static events.</summary>
public sealed partial class BrakkaUIMediator : WindowMediator
{
    private const string DeveloperTag = "Developer";

    public static BrakkaAction<UIState> SetUIState { get; } = new();

    /// <summary>Whether the player's team won, and which team did.</summary>
    public static BrakkaAction<bool, Team> SetWinner { get; } = new();

    public static BrakkaAction PlayerKickLeave { get; } = new();
    public static BrakkaAction PlayerRejoinOver { get; } = new();

    /// <summary>Raised in every frame without a connection.</summary>
    public static BrakkaAction ConnectionLost { get; } = new();

    public static BrakkaAction ConnectionRegained { get; } = new();
    public static BrakkaAction ForceTopDownOff { get; } = new();
    public static BrakkaAction CampaignFinished { get; } = new();
    public static BrakkaAction ForceLeaveGame { get; } = new();
    public static BrakkaAction<bool> ToggleLockstepStatsUI { get; } = new();

    /// <summary>An event's name and data, for the telemetry.</summary>
    public static BrakkaAction<string, Dictionary<string, object?>> WritePlayerEvent { get; } = new();

    [Inject] public BrakkaUIView View { get; set; } = null!;
    [Inject] public SettingsScreenController SettingsScreen { get; set; } = null!;
    [Inject] public MatchExit MatchExit { get; set; } = null!;
    [Inject] public IRejoinScreenService RejoinScreen { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    private static GameState State => CharacterView.GetLockstepGameState();

    /// <summary>Something covers the match and handles the menu key itself.</summary>
    internal bool IsCovered => SettingsScreen.IsOpen || EventSystem.IsModal || State == GameState.Ended;

    public void SetState(UIState state)
    {
        if (state == UIState.Over)
            BeginEnd();
        else if (state != UIState.Replay && !LockstepGame.WatchingMatch)
        {
            CanvasSwap(View.AliveUI, state == UIState.InGame);
            View.DeadUI.Alpha = state == UIState.Dead ? 1 : 0;
        }
    }

    /// <summary>The match goes on behind the settings.</summary>
    public void ShowSettingsMenu()
    {
        if (!IsCovered)
            SettingsScreen.Show();
    }

    protected override void OnRegister()
    {
        Listen(SetUIState, SetState, Until.Destroyed);
        Listen(SetWinner, SetWinningTeam, Until.Destroyed);
        Listen(WritePlayerEvent, SendPlayerEvent, Until.Destroyed);
        Listen(ToggleLockstepStatsUI, View.LockstepStats.SetActive, Until.Destroyed);
        Listen(View.PauseButton.OnClick, ShowSettingsMenu, Until.Destroyed);
        Listen(View.OnMenuKey, GoBack, Until.Destroyed);
        Listen(View.SaveReplayButton.OnClick, SaveReplay, Until.Destroyed);
        Listen(LockstepGame.SaveReplay, KeepInHistory, Until.Destroyed);
        RegisterWaysOut();
        WatchTheConnection();
        RegisterWatchersTools();
        SetAllActive(View.DevOnlyUI, PlayerAccountData.DevTag == DeveloperTag);
        if (PlayerAccountData.GamesPlayed > 2)
            View.WalkingHint?.SetActive(false);
        Application.Quitting += ReportForceQuit;
        StartRoutine(IntroGame());
    }

    /// <summary>The menu key closes what is open, one after the other, and only then opens the settings.</summary>
    private void GoBack()
    {
        if (IsCovered)
            return;
        if (View.map.IsMapOpen)
            View.map.CloseMinimap();
        else if (View.picker is { Host: not null } picker)
            picker.SignalCloseHost();
        else if (View.scoreboardManager.on)
            View.scoreboardManager.ForceOff();
        else if (Objects.Find<MobaAbilityButtonsManager>() is { InUpgradeMode: true } controls)
            controls.LeaveUpgradeMode();
        else
            View.PauseButton.Click();
    }

    protected override void OnRemove() => Application.Quitting -= ReportForceQuit;

    /// <summary>The HUD may come before the match has left its setup, or, after a rejoin, long after its intro.</summary>
    private IEnumerator IntroGame()
    {
        while (State == GameState.Setup)
            yield return null;
        // The heroes' views come a frame after the heroes, and set the player's team.
        yield return null;
        var hasIntro = State == GameState.Intro;
        if (hasIntro)
            CutsceneController.StartIntro.Invoke(ViewHelper.localTeam);
        if (ViewHelper.localPlayerView.OrNothing() is { IsDead: true })
            SetState(UIState.Dead);
        while (State == GameState.Intro)
            yield return null;
        if (hasIntro && LockstepGame.IsSpectator)
            TopDownActivated(true);
        if (!LockstepGame.IsReplay)
            WritePlayerEventToPlaystream("gameStartFPSPing", new() { ["ping"] = MatchServices.Relay?.RoundTripTime ?? 0, ["fps"] = FPSNumberDisplay.fps });
    }

    /// <summary>For notices that the settings must not cover.</summary>
    private void CloseSettings()
    {
        // The screen for keys and buttons opens the settings again when it closes.
        SettingsScreen.View.controlMapper.Close();
        if (SettingsScreen.View.SceneObject.ActiveSelf)
            SettingsScreen.View.CloseButton.OnClick.Invoke();
    }

    private void SaveReplay()
    {
        try
        {
            LockstepGame.SaveReplay.Invoke();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            MessageManager.ShowError("The replay was not saved", fault.Message);
            return;
        }
        (View.SaveReplayButton.Icon, View.SaveReplayButton.Label, View.SaveReplayButton.Interactable) = (null, "In your profile", false);
    }

    private static void CanvasSwap(CanvasGroup group, bool on) => WindowManager.ToggleCanvasGroup(group, on);

    private static void SetAllActive(SceneObject[] objects, bool active)
    {
        foreach (var one in objects)
            one.OrNothing()?.SetActive(active);
    }
}
