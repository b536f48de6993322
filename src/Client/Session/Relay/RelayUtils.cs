using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Connects to the relay's lobby, and defines the initial properties of match rooms and players.</summary>
public sealed class RelayUtils
{
    public const string MainLobby = "Main_Relay_Lobby";

    /// <summary>Six players and one spectator.</summary>
    public const int MatchRoomSize = RoomOptions.MatchSize;

    private const int SeatKeptMilliseconds = 120_000;
    private const float RetrySeconds = 1;

    private Action? _joinLobbyCallback;
    private Action? _afterLeaving;
    private Promise? waitTillConnected;
    private Routine? _retry;

    static RelayUtils() => GameLoop.WasReset += static () => Instance = null;

    public RelayUtils() => Instance = this;

    /// <summary>For code that can't have it injected.</summary>
    public static RelayUtils? Instance { get; private set; }

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;

    private RelayClient Relay => MenuRelayManager.Relay;

    /// <summary>The name of a match's room.</summary>
    public static string GetCasualLobbyName(string matchId) => $"Casual Game {matchId}";

    /// <exception cref="ArgumentException">An extra property is named like one that every room has.</exception>
    public static RoomOptions GetCasualRoomOptions(IReadOnlyDictionary<string, object?>? extraProperties = null)
    {
        var properties = new PropertyTable { [RoomKeys.Red] = 0, [RoomKeys.Blue] = 0 };
        properties.Merge(CommonRoomProperties(isTutorial: false));
        properties.Merge(new PropertyTable { ["StartReadyCount"] = 0, [RoomKeys.StartTime] = 0f });
        foreach (var (key, value) in extraProperties ?? new PropertyTable())
            properties.Add(key, value);
        return new()
        {
            IsVisible = false,
            MaxPlayers = MatchRoomSize,
            PlayerTtl = SeatKeptMilliseconds,
            PublishUserId = true,
            CustomRoomProperties = properties,
            CustomRoomPropertiesForLobby = [RoomKeys.Red, RoomKeys.Blue, RoomKeys.Rating, RoomKeys.Tier],
        };
    }

    /// <summary>
    /// Connects where necessary, joins the main lobby whatever name is given, and calls back once. It tries until it succeeds,
    /// so callers bound the wait themselves; a later call replaces the callback of an earlier one.
    /// </summary>
    public void ConnectToRelay(string? lobbyName, Action? callback)
    {
        _joinLobbyCallback = callback;
        if (waitTillConnected is { IsPending: true })
            return;
        WaitForRelayConnection().CatchAndDone(() => JoinLobby(MainLobby));
    }

    public void ConnectToNewLobby(string lobbyName, Action? callback)
    {
        _joinLobbyCallback = callback;
        JoinLobby(lobbyName);
    }

    /// <summary>Leaves the room for good and calls back when another one can be entered, also if the connection breaks meanwhile.</summary>
    public void DisconnectAndReConnectToRelay(string? roomName, Action callback)
    {
        _afterLeaving = callback;
        MenuRelayManager._OnConnectedToMaster.AddListener(OnLeftRoom);
        MenuRelayManager._OnDisconnectedFromRelay.AddListener(OnDisconnectedWhileLeaving);
        Relay.LeaveRoom();
    }

    /// <summary>Resolves when the relay is connected.</summary>
    public Promise WaitForRelayConnection()
    {
        if (waitTillConnected is { IsPending: true })
            return waitTillConnected;
        if (Relay.IsConnected)
        {
            Log.Information("We are connected already.");
            return PromiseHelper.Resolved;
        }
        waitTillConnected = new("Connection to the relay");
        MenuRelayManager._OnConnectedToMaster.AddListener(OnConnectedToMaster);
        MenuRelayManager._OnFailedToConnectToRelay.AddListener(OnFailedToConnect);
        Connect("Already connected, reconnected.");
        return waitTillConnected;
    }

    /// <summary>Replaces all relay properties of the local player with defaults and the values of the account.</summary>
    /// <param name="isSpectator">Null takes <see cref="LockstepGame.IsSpectator"/>.</param>
    public void SetDefaultPlayerProperties(bool? isSpectator = null)
    {
        var account = PlayerAccountData;
        var watches = isSpectator ?? LockstepGame.IsSpectator;
        Log.Information($"connecting as Player {account.BackendId}");
        Relay.LocalPlayer.UserId = account.BackendId ?? "";
        Relay.LocalPlayer.CustomProperties.Clear();
        Relay.SetPlayerProperties(new()
        {
            [PlayerKeys.Spectator] = watches,
            ["PreviewSkin"] = 0,
            ["GameLoaded"] = false,
            ["SkinOwned"] = false,
            ["StartReady"] = false,
            [PlayerKeys.SkinReady] = false,
            [PlayerKeys.Tier] = account.Tier,
            [PlayerKeys.Rating] = account.ELO,
            [PlayerKeys.BackendId] = account.BackendId,
            [PlayerKeys.EntityId] = BackendAuthService.EntityToken?.Id,
            [PlayerKeys.UserId] = account.BackendId,
            [PlayerKeys.Level] = account.Level,
            [PlayerKeys.Killstreak] = "",
            [PlayerKeys.Stats] = new[] { account.Mods.Speed, account.Mods.Health, account.Mods.Attack, account.Mods.Armor },
        });
        if (watches)
            Relay.SetTeam(RelayTeam.None);
    }

    public void CreateTutorialRoom()
    {
        var properties = CommonRoomProperties(isTutorial: true);
        properties.Merge(new PropertyTable { [RoomKeys.MapLevel] = 3, ["ViewState"] = 0, ["TeamReadyCount"] = 0 });
        Relay.CreateRoom(null, new() { MaxPlayers = 1, CustomRoomProperties = properties });
    }

    /// <summary>Cancels connecting to the relay, or leaving a room. No callback runs.</summary>
    public void Reset()
    {
        StopConnecting();
        StopLeaving();
        MenuRelayManager._OnJoinedLobby.RemoveListener(OnJoinedLobby);
        (waitTillConnected, _joinLobbyCallback) = (null, null);
    }

    private static PropertyTable CommonRoomProperties(bool isTutorial) => new()
    {
        ["config"] = 0,
        ["Map"] = "Test",
        ["MapDifficulty"] = 0,
        ["GameMode"] = isTutorial ? 0 : 1,
        ["syncWindow"] = 10,
        ["rollbackWindow"] = 0,
        ["panicWindow"] = 100,
        ["physics3DEnabled"] = false,
        ["showStats"] = true,
        ["fpsInput"] = 24,
        ["fpsUpdate"] = 24,
        [RoomKeys.Tutorial] = isTutorial,
        ["Ranked"] = false,
        ["SkinReadyCount"] = 0,
        ["GameLoadedCount"] = 0,
    };

    private void Connect(string reconnected)
    {
        if (Relay.Reconnect())
            Log.Information(reconnected);
        else
            PlayerAccountData.PromiseLoaded.CatchAndDone(Relay.Connect);
    }

    private void OnFailedToConnect(DisconnectCause cause)
    {
        Log.Information($"Disconnected. cause: {cause}. reconnecting...");
        _retry?.Stop();
        _retry = MenuRelayManager.Delay(RetrySeconds, () => Connect("Reconnected"));
    }

    private void OnConnectedToMaster()
    {
        StopConnecting();
        waitTillConnected!.Resolve();
    }

    private void StopConnecting()
    {
        _retry?.Stop();
        MenuRelayManager._OnConnectedToMaster.RemoveListener(OnConnectedToMaster);
        MenuRelayManager._OnFailedToConnectToRelay.RemoveListener(OnFailedToConnect);
    }

    private void JoinLobby(string name)
    {
        MenuRelayManager._OnJoinedLobby.AddListener(OnJoinedLobby);
        Relay.JoinLobby(name);
    }

    private void OnJoinedLobby()
    {
        MenuRelayManager._OnJoinedLobby.RemoveListener(OnJoinedLobby);
        var callback = _joinLobbyCallback;
        _joinLobbyCallback = null;
        // A disconnection that was requested just before may have taken effect only now.
        if (!Relay.IsConnected)
            ConnectToRelay(MainLobby, callback);
        else
            callback?.Invoke();
    }

    private void OnLeftRoom()
    {
        Log.Information("Room Left Success...");
        StopLeaving()?.Invoke();
    }

    private void OnDisconnectedWhileLeaving()
    {
        Log.Information("Disconnected From Relay");
        ConnectToRelay(MainLobby, StopLeaving());
    }

    // Removes both handlers, though at most one has run: the other would otherwise react to some later event.
    private Action? StopLeaving()
    {
        MenuRelayManager._OnConnectedToMaster.RemoveListener(OnLeftRoom);
        MenuRelayManager._OnDisconnectedFromRelay.RemoveListener(OnDisconnectedWhileLeaving);
        var callback = _afterLeaving;
        _afterLeaving = null;
        return callback;
    }
}
