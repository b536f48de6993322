using Thornmaw.Engine;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

// The way from the battle button to matchmaking, under the timer that matchmaking and loading then carry on.
public sealed partial class MainLobbyMediator
{
    private const float RefreshTimeoutSeconds = 10;

    /// <summary>Pending while the data is being refreshed for a battle.</summary>
    private Promise? m_promiseNoTimeout;

    private bool _isEnteringBattle;

    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;
    [Inject(MatchmakingManagerContextPlugin.ResetBattleTimer)] public IZindleTimer ResetBattleTimer { get; set; } = null!;

    public void OnToggleBattleScreen(bool active)
    {
        EndBattleFlow();
        Play(active ? View.PrimaryNavOpenSound : View.PrimaryNavCloseSound);
        if (active)
        {
            EnterBattle();
            return;
        }
        WindowManager.WindowHide(false, MenuWindows.Matchmaking, MenuWindows.PreMatch);
        WindowManager.WindowShow(MenuWindows.Header);
        WindowManager.WindowShow(MenuWindows.MainLobby);
    }

    private void ListenToBattle()
    {
        Listen(View.BattlePromoButton.OnClick, () => OnToggleBattleScreen(true), Until.Destroyed);
        Listen(RealtimeDatabaseService.OnObservingStarted, () => OnToggleBattleScreen(true), Until.Destroyed);
        Listen(MatchMakingService.OnMatckmakingCanceled, () => OnToggleBattleScreen(false), Until.Destroyed);
    }

    private void EnterBattle()
    {
        WindowManager.HideAll();
        WindowManager.WindowHide(MenuWindows.Header, force: true);
        View.PrimaryNavObject.SetActive(false);
        ShowHome(false);

        var attempt = BeginRefresh();
        attempt.Done(() =>
        {
            if (attempt != m_promiseNoTimeout)
                return;
            View.MatchupLoadingWidget.SetActive(false);
            WindowManager.WindowShow(MenuWindows.Matchmaking);
        }, failure =>
        {
            if (attempt != m_promiseNoTimeout)
                return;
            Log.Warning($"The battle could not be entered: {failure.Message}");
            FailBattle();
        });
    }

    /// <summary>Reads the server's data anew behind the spinner, and starts the timer.</summary>
    private Promise BeginRefresh()
    {
        var attempt = m_promiseNoTimeout = new Promise("Refresh before a match");
        _isEnteringBattle = true;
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

    /// <summary>An answer that comes after this finds nobody waiting for it.</summary>
    private void EndBattleFlow()
    {
        if (!_isEnteringBattle)
            return;
        (_isEnteringBattle, m_promiseNoTimeout, _awaitedMission) = (false, null, null);
        ResetBattleTimer.StopTimer();
        ResetBattleTimer.RemoveOnTimeCompleteListener(OnBattleFlowTimeout);
        RelayUtils.Reset();
        View.MatchupLoadingWidget.SetActive(false);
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
