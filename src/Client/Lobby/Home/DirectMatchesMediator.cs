using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Starts the matches that need no matchmaking: one that is rejoined, a replay, or a tutorial mission.</summary>
public sealed class DirectMatchesMediator : WindowMediator, IOnShow
{
    private const string TutorialMatchId = "Tutorial Game";

    private bool attemptingReconnect;

    private BattleEntryMediator _entry = null!;
    private MainLobbyMediator _home = null!;

    /// <summary>The mission whose room is being created, and the attempt that it belongs to.</summary>
    private (Promise Attempt, CampaignDataAsset Mission)? _awaited;

    [Inject] public MainLobbyView View { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject] public IRejoinScreenService RejoinScreen { get; set; } = null!;
    [Inject] public GamePlayConfig GamePlayConfig { get; set; } = null!;
    [Inject] public LockstepGameService LockstepGameService { get; set; } = null!;

    private RelayClient Relay => MatchServices.Relay!;

    /// <summary>Null once the player has given up.</summary>
    private CampaignDataAsset? AwaitedMission => _entry.IsCurrent(_awaited?.Attempt) ? _awaited?.Mission : null;

    public void OnShowWindow() => CheckRejoin();

    protected override void OnRegister()
    {
        _entry = SceneObject.GetComponent<BattleEntryMediator>()!;
        _home = SceneObject.GetComponent<MainLobbyMediator>()!;
        Listen(MainLobbyMediator.StartReplay, ReplayGame, Until.Destroyed);
        Listen(MainLobbyMediator.StartMission, TutorialGame, Until.Destroyed);
        Listen(View.HowToPlayPromoButton.OnClick, StartFirstMission, Until.Destroyed);
        Listen(MenuRelayManager._OnJoinedRoom, OnJoinedRoom, Until.Destroyed);
        Listen(MenuRelayManager._OnRelayJoinRoomFailed, OnJoinRoomFailed, Until.Destroyed);
        Listen(MenuRelayManager._OnRelayCreateRoomFailed, OnCreateRoomFailed, Until.Destroyed);
        Listen(MenuRelayManager._OnCantReconnectToRoom, OnCantReconnect, Until.Destroyed);
    }

    private void CheckRejoin()
    {
        if (Relay.InRoom)
            Relay.LeaveRoom();
        if (StoredRoom.CanRejoin(PlayerAccountData.BackendId))
            AskForSeat();
        else if (!attemptingReconnect)
            StoredRoom.Forget();
    }

    /// <summary>Asks the server whether the player's seat still exists. It may need a new sign-in before it answers.</summary>
    private void AskForSeat() => BackendManager.PromiseLoginSuccess.CatchAndDone(() =>
    {
        if (this.IsAlive())
            Relay.FindSeat(StoredRoom.Name, OfferSeat, _ => ServerConnection.Require().OnReconnected.AddOnce(AskForSeat));
    });

    private void OfferSeat(bool isKept)
    {
        // A player who is entering another match gets this offer when the menu shows again.
        if (!this.IsAlive() || _entry.IsUnderWay)
            return;
        attemptingReconnect = isKept;
        if (isKept)
            RejoinScreen.ShowPrompt();
        else
            StoredRoom.Forget();
    }

    private void OnJoinedRoom()
    {
        if (attemptingReconnect)
            MenuRelayManager.OnReconnectToRoom();
        if (AwaitedMission is { } mission)
        {
            _awaited = null;
            LockstepGameService.StartGame(TutorialMatchId, true, false, mission, null);
        }
        // The room of a mission that was given up meanwhile would be in the way of the next one.
        else if (!attemptingReconnect && Relay.CurrentRoom?.CustomProperties.GetValueOrDefault(RoomKeys.Tutorial) is true)
        {
            Relay.LeaveRoom();
        }
    }

    private void OnJoinRoomFailed(int code, string message)
    {
        View.Header?.SetNetLockActive(false);
        // A lost connection is no refusal: the rejoin goes on when it is back.
        if (!attemptingReconnect || code == ServiceError.ConnectionLost)
            return;
        Log.Information($"{code}:{message}");
        OnCantReconnect();
    }

    private void OnCantReconnect()
    {
        Log.Warning("Could not reconnect to room");
        StoredRoom.Forget();
        attemptingReconnect = false;
        Relay.Disconnect();
    }

    private void ReplayGame(string matchId)
    {
        if (HeaderView.NetLockActive)
            return;
        SetDefaultPlayerProperties();
        View.Header?.SetNetLockActive(true);
        var config = new RuntimeConfig { GameMode = GameMode.Replay, Players = EmptySeats(), aiPlayers = EmptySeats(), isAIEnabled = true };
        GamePlayConfig.LoadMatch(GamePlayConfig.GameplayScene, [Relay.LocalPlayer.ActorNumber], config, matchId).Done(rejected: failure =>
        {
            Log.Warning($"The replay of '{matchId}' could not be started: {failure.Message}");
            LoadingScreen.Hide();
            if (this.IsAlive())
                View.Header?.SetNetLockActive(false);
        });

        static RuntimePlayer[] EmptySeats() => [.. Enumerable.Range(0, RelayUtils.MatchRoomSize).Select(static _ => new RuntimePlayer())];
    }

    private void StartFirstMission()
    {
        _home.NoteButton("HowToPlay");
        if (GameDataManager.Missions.Find(static mission => !mission.IsSlideshowMission) is { } first)
            MainLobbyMediator.StartMission.Invoke(first);
    }

    private void TutorialGame(CampaignDataAsset mission)
    {
        if (HeaderView.NetLockActive)
            return;
        _home.GoHome();
        View.Header?.SetNetLockActive(true);
        var attempt = _entry.BeginRefresh();
        attempt.Done(() =>
        {
            if (!_entry.IsCurrent(attempt))
                return;
            SetDefaultPlayerProperties();
            RelayUtils.ConnectToRelay(TutorialMatchId, () =>
            {
                _awaited = (attempt, mission);
                RelayUtils.CreateTutorialRoom();
            });
        }, failure =>
        {
            if (_entry.IsCurrent(attempt))
                FailTutorial(failure.Message);
        });
    }

    private void OnCreateRoomFailed(int code, string message)
    {
        if (AwaitedMission is not null)
            FailTutorial(message);
    }

    private void FailTutorial(string reason)
    {
        Log.Warning($"The tutorial could not be started: {reason}");
        _entry.EndBattleFlow();
        View.Header?.SetNetLockActive(false);
        _entry.ShowConnectionError("Server Error", "Unable to communicate with the Server. Try again later");
    }

    private void SetDefaultPlayerProperties()
    {
        Relay.SetTeam(RelayTeam.None);
        RelayUtils.SetDefaultPlayerProperties();
    }
}
