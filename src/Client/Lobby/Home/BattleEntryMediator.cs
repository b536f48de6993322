using Thornmaw.Engine;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>
/// Leads from the lobby's battle button to matchmaking. It first reads the server's data anew, and starts the timer that
/// matchmaking and loading then restart at each of their steps. Missions begin with the same refresh.
/// </summary>
public sealed class BattleEntryMediator : WindowMediator, IOnShow
{
    private const float RefreshTimeoutSeconds = 10;

    /// <summary>Pending while the data is being refreshed for a battle.</summary>
    private Promise? m_promiseNoTimeout;

    /// <summary>True from the press that starts a battle or a mission until the player is back at the home screen.</summary>
    public bool IsUnderWay { get; private set; }

    [Inject] public MainLobbyView View { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public UIAudioManager UIAudioManager { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject] public GamePlayConfig GamePlayConfig { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;
    [Inject(MatchmakingManagerContextPlugin.ResetBattleTimer)] public IZindleTimer ResetBattleTimer { get; set; } = null!;

    // If the relay is lost on the way into a match, the home screen opens by itself, and has to tell the player why.
    public void OnShowWindow()
    {
        if (IsUnderWay && !GamePlayConfig.IsLoading)
            ShowBattleError();
        EndBattleFlow();
    }

    public void OnToggleBattleScreen(bool active)
    {
        EndBattleFlow();
        UIAudioManager.SendPlayRequest(active ? View.PrimaryNavOpenSound : View.PrimaryNavCloseSound);
        if (active)
        {
            EnterBattle();
            return;
        }
        WindowManager.WindowHide(false, MenuWindows.Matchmaking, MenuWindows.PreMatch);
        WindowManager.WindowShow(MenuWindows.Header);
        WindowManager.WindowShow(MenuWindows.MainLobby);
    }

    /// <summary>Reads the server's data anew behind the spinner, and starts the timer.</summary>
    public Promise BeginRefresh()
    {
        var attempt = m_promiseNoTimeout = new Promise("Refresh before a match");
        IsUnderWay = true;
        View.MatchupLoadingWidget.SetActive(true);
        ResetBattleTimer.AddOnTimeCompleteListener(OnBattleFlowTimeout);
        ResetBattleTimer.SetTimer(RefreshTimeoutSeconds, countDown: true);
        ResetBattleTimer.StartTimer();
        BackendManager.FetchOutdatedData().Done(() =>
        {
            if (attempt.IsPending && this.IsAlive())
                attempt.Resolve();
        }, failure =>
        {
            if (attempt.IsPending && this.IsAlive())
                attempt.Reject(failure);
        });
        return attempt;
    }

    /// <summary>Stops entering a battle or a mission. Answers that still arrive are ignored.</summary>
    public void EndBattleFlow()
    {
        if (!IsUnderWay)
            return;
        (IsUnderWay, m_promiseNoTimeout) = (false, null);
        ResetBattleTimer.StopTimer();
        ResetBattleTimer.RemoveOnTimeCompleteListener(OnBattleFlowTimeout);
        RelayUtils.Reset();
        View.MatchupLoadingWidget.SetActive(false);
    }

    /// <summary>False once the player has given up or begun anew.</summary>
    public bool IsCurrent(Promise? attempt) => attempt is not null && attempt == m_promiseNoTimeout;

    public void ShowConnectionError(string title, string body) => MessageManager.ShowMessage(
        MessageType.Error, new ErrorMessageData { Title = title, Body = body, CloseCallback = MainLobbyMediator.onConnectionFailed.Invoke });

    protected override void OnRegister()
    {
        Listen(View.BattlePromoButton.OnClick, () => OnToggleBattleScreen(true), Until.Destroyed);
        Listen(RealtimeDatabaseService.OnObservingStarted, () => OnToggleBattleScreen(true), Until.Destroyed);
        Listen(MatchMakingService.OnMatckmakingCanceled, () => OnToggleBattleScreen(false), Until.Destroyed);
    }

    protected override void OnRemove() => ResetBattleTimer.RemoveOnTimeCompleteListener(OnBattleFlowTimeout);

    private void EnterBattle()
    {
        WindowManager.HideAll();
        WindowManager.WindowHide(MenuWindows.Header, force: true);
        SetElementVisibleSignal.Dispatch(MenuElements.PrimaryNav, false);
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, false);

        var attempt = BeginRefresh();
        attempt.Done(() =>
        {
            if (!IsCurrent(attempt))
                return;
            View.MatchupLoadingWidget.SetActive(false);
            WindowManager.WindowShow(MenuWindows.Matchmaking);
        }, failure =>
        {
            if (!IsCurrent(attempt))
                return;
            Log.Warning($"The battle could not be entered: {failure.Message}");
            FailBattle();
        });
    }

    private void OnBattleFlowTimeout()
    {
        var refresh = m_promiseNoTimeout is { IsPending: true } ? m_promiseNoTimeout : null;
        var report = refresh is null ? MatchMakingService.GetDebugData() : [];
        report["Cause"] = refresh is null
            ? "Matchup flow or Scene loading timed out, player kicked back to menu"
            : "BackendManager.FetchOutdatedData Timed out before entering matchup";
        report["Version"] = Application.Version;
        TelemetryService.WritePlayerEvent("MatchupTimeout", report);
        if (refresh is null)
            FailBattle();
        else
            refresh.Reject(new TimeoutException("Battle Timeout"));
        LoadingScreen.Hide();
    }

    private void FailBattle()
    {
        OnToggleBattleScreen(false);
        ShowBattleError();
    }

    private void ShowBattleError() =>
        ShowConnectionError("Failed to enter battle", "Unable to communicate with the Server. You have been returned to the Menu");
}
