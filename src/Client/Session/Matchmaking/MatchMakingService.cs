using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>
/// Takes a player from the pre-match screen into a relay room full of players and bots: first through the matcher's records in
/// the realtime database, then in the room itself. The screen enables it and steps it once a frame.
/// </summary>
public sealed partial class MatchMakingService
{
    public const int MaxTeamSize = 3;

    /// <summary>Seconds that a step in the relay may take, without the margin that the server's title data adds.</summary>
    public const float RelayTimeout = 12;

    private const float LeaveTimeout = 2;

    private bool isEnabled;
    private MatchmakingRun _run = new();

    /// <summary>The player has left matchmaking of their own accord.</summary>
    public EngineEvent OnMatckmakingCanceled { get; } = new();

    /// <summary>Seconds left of the wait for a group or a game.</summary>
    public NotifyEvent<int> RoomTick { get; } = new();

    public NotifyEvent<PublishEvent> PublishToPlayer { get; } = new();

    /// <summary>What the master raises here becomes a property of the room.</summary>
    public NotifyEvent<PublishEvent> PublishToAllPlayers { get; } = new();

    public NotifyEvent<PropertyTable> PublishRoomPropertiesToPlayer { get; } = new();

    /// <summary>The group has been placed in a game.</summary>
    public EngineEvent HasFoundGame { get; } = new();

    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public BotSkinChooser BotSkinChooser { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public ILoadingScreen LoadingScreen { get; set; } = null!;
    [Inject(MatchmakingManagerContextPlugin.ResetBattleTimer)] public IZindleTimer ResetBattleTimer { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public ISquadService SquadService { get; set; } = null!;
    [Inject] public ISquadLeaderService SquadLeaderService { get; set; } = null!;

    /// <summary>The screen that runs the service; it puts itself here before it enables it.</summary>
    public IPreMatchScreen? Screen { get; set; }

    /// <summary>What the room looks like if this client is the one to create it.</summary>
    public RoomOptions RoomOptions { get; set; } = RelayUtils.GetCasualRoomOptions();

    /// <summary>The match that a spectator is to enter.</summary>
    public string? SpectatorMatchId { get; set; }

    public RozarozirState State => _run.State;

    /// <summary>Whether this run leads a spectator into somebody else's match.</summary>
    public bool IsSpectating => _run.IsSpectator;

    /// <summary>The matcher's game, or the id of an early player's private match.</summary>
    public string? GameId => _run.GameId;

    public string? GroupId => _run.GroupId;

    /// <summary>The player's seat in the group.</summary>
    public string? MyNameInGroup => _run.Seat;

    /// <summary>The properties of the room. Setting it sends the table to the room, where it is merged into them.</summary>
    public PropertyTable RoomProperties
    {
        get => Relay.CurrentRoom?.CustomProperties ?? [];
        set => SetRoomProperties(value);
    }

    private RelayClient Relay => MenuRelayManager.Relay;

    private DatabaseReference Database => RealtimeDatabaseService.RootReference;

    /// <summary>Begins a new run.</summary>
    public void OnEnable()
    {
        if (isEnabled)
        {
            Log.Warning("Matchmaking Service is already enabled!");
            EndRun();
        }
        Init();
        _run = new() { IsSpectator = LockstepGame.IsSpectator };
        isEnabled = true;
        if (!IsSpectating)
            SpectatorMatchId = null;
        else if (SpectatorMatchId is { } matchId)
            MatchForSpectator(matchId);
        else
            ResetBattleTimer.StopTimer();
    }

    public void OnDisable()
    {
        Destroy();
        EndRun();
        _run.State = RozarozirState.Null;
        SpectatorMatchId = null;
        isEnabled = false;
    }

    /// <summary>To be called once a frame while the service is enabled.</summary>
    public void Update()
    {
        if (!isEnabled)
        {
            Log.Error("cannot update MatchMakingService while it is disabled!");
            return;
        }
        switch (State)
        {
            case RozarozirState.HaveGroup:
                StepGroup();
                break;
            case RozarozirState.HaveGame:
                StepGame();
                break;
            case RozarozirState.ConnectToRelay or RozarozirState.EnterGame or RozarozirState.DroppedPlayer when _run.IsInRoom && Relay.CurrentRoom is { } room:
                StepRoom(room);
                break;
        }
    }

    /// <summary>Enters matchmaking. Players are matched by region alone, so tier and rating play no part.</summary>
    public void FindGroup(int tier, int rating, int gamesPlayed)
    {
        if (!IsEnabledFor(nameof(FindGroup)))
            return;
        if (IsSpectating)
            Log.Warning("Spectators should not call MatchmakingService.FindGroup()");
        else if (State is not (RozarozirState.Complete or RozarozirState.Null))
            Log.Warning("Already Matchmaking!");
        else
        {
            _run = new();
            EnterMatchmaking(gamesPlayed);
        }
    }

    public void LeaveMatchmaking()
    {
        var wasUnderWay = _run.Entry is not null || IsSpectating;
        Enter(RozarozirState.Complete, LeaveTimeout);
        EndRun();
        if (_run.IsInRoom)
            Relay.LeaveRoom();
        if (wasUnderWay)
            OnMatckmakingCanceled.Invoke();
    }

    /// <summary>Whether a bot or a member of the group, the player included, wears the skin.</summary>
    public bool IsSkinTaken(string skinId) =>
        _run.GroupState is { } group
        && (group.Child(MatchRecords.Skins).KeyOf(skinId) is not null || _run.GroupBots.Exists(bot => bot.Skin == skinId));

    public bool IsMySkin(string skinId) => skinId == GetCurrentSkinId();

    /// <summary>The player's skin as the group's record shows it.</summary>
    public string? GetCurrentSkinId() => _run.Seat is { } seat ? _run.GroupState?.Child(MatchRecords.Skins).Text(seat) : null;

    public bool InSkinSelectPhase() => State is RozarozirState.Entry or RozarozirState.HaveGroup;

    public void SetRoomProperty(string key, object? value) => SetRoomProperties(new() { [key] = value });

    public void SetRoomProperties(PropertyTable changes) => Relay.CurrentRoom?.SetCustomProperties(changes);

    /// <summary>The state of this run, to report one that took too long.</summary>
    public Dictionary<string, object?> GetDebugData() => new()
    {
        ["_matchState"] = State,
        ["_groupId"] = _run.GroupId,
        ["_myNameInGroup"] = _run.Seat,
        ["_myGroupInGame"] = _run.GroupKey,
        ["_roomCreator"] = _run.GroupState?.Child(MatchRecords.Members).Text(MatchRecords.RoomCreator),
        ["_mySkinInRoom"] = GetCurrentSkinId(),
        ["_waitForOtherPlayersTimer"] = _run.SecondsInRoom,
        ["_groupTimer"] = _run.GroupSeconds,
        ["_gameTimer"] = _run.GameSeconds,
    };

    /// <summary>Starts listening to the relay, and collects the skins that bots may wear.</summary>
    public void Init()
    {
        Destroy();
        BotSkinChooser.PopulateAll();
        PublishToAllPlayers.AddListener(PublishAsRoomProperty);
        ServerConnection.OnDisconnected.AddListener(OnLineCut);
        MenuRelayManager._OnConnectionFail.AddListener(OnConnectionFailed);
        MenuRelayManager._OnFailedToConnectToRelay.AddListener(OnConnectionFailed);
        MenuRelayManager._OnDisconnectedFromRelay.AddListener(OnDisconnected);
        MenuRelayManager._OnRelayPlayerDisconnected.AddListener(OnPlayerDisconnected);
        MenuRelayManager._OnRelayCustomRoomPropertiesChanged.AddListener(OnRoomPropertiesChanged);
        MenuRelayManager._OnJoinedRoom.AddListener(OnJoinedRoom);
        MenuRelayManager._OnRelayJoinRoomFailed.AddListener(OnJoinRoomFailed);
    }

    /// <summary>Lets <see cref="HasFoundGame"/> be raised again in this run.</summary>
    public void Reset() => _run.HasFiredHasGame = false;

    /// <summary>Stops listening to the relay.</summary>
    public void Destroy()
    {
        PublishToAllPlayers.RemoveAllListeners();
        ServerConnection.OnDisconnected.RemoveListener(OnLineCut);
        MenuRelayManager._OnConnectionFail.RemoveListener(OnConnectionFailed);
        MenuRelayManager._OnFailedToConnectToRelay.RemoveListener(OnConnectionFailed);
        MenuRelayManager._OnDisconnectedFromRelay.RemoveListener(OnDisconnected);
        MenuRelayManager._OnRelayPlayerDisconnected.RemoveListener(OnPlayerDisconnected);
        MenuRelayManager._OnRelayCustomRoomPropertiesChanged.RemoveListener(OnRoomPropertiesChanged);
        MenuRelayManager._OnJoinedRoom.RemoveListener(OnJoinedRoom);
        MenuRelayManager._OnRelayJoinRoomFailed.RemoveListener(OnJoinRoomFailed);
    }

    private bool IsEnabledFor(string operation)
    {
        if (!isEnabled)
            Log.Error($"Must enable MatchMakingService before calling {operation}!");
        return isEnabled;
    }

    // Nothing here retries: when the timer runs out before the next step, the lobby takes the player back.
    private void Enter(RozarozirState state, float timeoutSeconds)
    {
        _run.State = state;
        ResetBattleTimer.SetTimer(TitleData.MatchMatchRecoveryTimeoutPadding + timeoutSeconds, countDown: true);
        ResetBattleTimer.StartTimer();
    }

    private void Publish(NotifyType type, UiMatchStates state) => PublishToPlayer.Invoke(type, new StatePublishEvent(state));

    private void PublishAsRoomProperty(NotifyType type, PublishEvent payload)
    {
        if (Relay.IsMasterClient)
            SetRoomProperty(type.ToString(), type == NotifyType.CurrentState && payload is StatePublishEvent { State: var state } ? (int)state : null);
    }

    private void EndRun()
    {
        _run.IsOver = true;
        _run.Joining?.Stop();
        MessageManager.CloseMessage(_run.Notice);
        _run.Notice = null;
        if (_run.Entry is { } entry)
        {
            entry.CancelOnDisconnect();
            entry.ValueChanged -= OnEntryChanged;
            entry.RemoveValue();
        }
        _run.Group?.ValueChanged -= OnGroupChanged;
        _run.GameEntry?.ValueChanged -= OnGameEntryChanged;
        _run.Game?.ValueChanged -= OnGameChanged;
        (_run.Entry, _run.Group, _run.GameEntry, _run.Game) = (null, null, null, null);
    }
}
