namespace Thornmaw.Services;

/// <summary>Why a relay connection ended or never stood.</summary>
public enum DisconnectCause
{
    None,
    DisconnectByClient,
    ServerUnreachable,
    ConnectionLost,
    Refused,
}

/// <summary>Meets other players in rooms. All events come in one <see cref="ServiceClient.Dispatch"/> a frame, in the same order on every machine.</summary>
public sealed class RelayClient
{
    private const double PingSeconds = 1;

    private readonly ServiceClient _client;
    private readonly RelayInputLine _inputs;
    private long _pingedAt;
    private long _clockStart;
    private double _serverStart;

    internal RelayClient(ServiceClient client)
    {
        _client = client;
        _inputs = new RelayInputLine(client);
        client.Disconnected += () => End(DisconnectCause.ConnectionLost);
        InRoomListen("relay.joined", (room, body) => PlayerCame(room, (List<object?>)body!));
        InRoomListen("relay.left", (room, body) => PlayerLeft(room, (List<object?>)body!));
        InRoomListen("relay.master", (room, body) => MasterChanged(room, (int)body!));
        InRoomListen("relay.room", (room, body) => RoomChanged(room, (List<object?>)body!));
        InRoomListen("relay.player", (room, body) => PlayerChanged(room, (List<object?>)body!));
        InRoomListen("relay.team", (room, body) => TeamChanged(room, (List<object?>)body!));
        InRoomListen("relay.raised", (_, body) => Raised((List<object?>)body!));
        InRoomListen("relay.called", (_, body) => CallReceived?.Invoke((string)((List<object?>)body!)[0]!, (string)((List<object?>)body)[1]!,
            ((List<object?>)body)[2] as List<object?> ?? [], (int)((List<object?>)body)[3]!));
        InRoomListen("relay.match", (_, body) => MatchOpens((List<object?>)body!));
    }

    public bool IsConnecting { get; private set; }
    public bool IsConnected { get; private set; }
    public bool IsConnectedAndReady => IsConnected && !IsEntering;

    /// <summary>A request to enter or leave a room is on its way.</summary>
    public bool IsEntering { get; private set; }

    public bool InRoom => CurrentRoom is not null;
    public RelayRoom? CurrentRoom { get; private set; }
    public string? CurrentLobby { get; private set; }
    public RelayPlayer LocalPlayer { get; } = new(-1, isLocal: true);
    public bool IsMasterClient => CurrentRoom is { } room && room.MasterActor == LocalPlayer.ActorNumber;
    public RelayPlayer? MasterClient => CurrentRoom?.Find(CurrentRoom.MasterActor);

    /// <summary>Short name of the place where the server stands, like "eu".</summary>
    public string Region { get; private set; } = "";

    /// <summary>Seconds on the clock that all clients share.</summary>
    public double ServerTime => _clockStart == 0 ? 0 : _serverStart + TimeProvider.System.GetElapsedTime(_clockStart).TotalSeconds;

    /// <summary>Milliseconds.</summary>
    public int RoundTripTime { get; private set; }

    /// <summary>Where the server takes match input as datagrams; 0 when it takes none.</summary>
    public int DatagramPort => _inputs.ServerPort;

    internal int? DatagramDetour { set => _inputs.Detour = value; }

    /// <summary>Counts up with the last sign of life from the server; it stands still when the line is dead.</summary>
    public int LastReceivedStamp { get; private set; }

    /// <summary>The match that the room's master has started: who plays which seat, what was said of it, and the way for its inputs.</summary>
    public RelayMatch? Match { get; private set; }

    public event Action? ConnectedToRelay;
    public event Action? ConnectedToMaster;
    public event Action? DisconnectedFromRelay;
    public event Action<DisconnectCause>? FailedToConnect;
    public event Action<DisconnectCause>? ConnectionFailed;
    public event Action? JoinedLobby;
    public event Action? LeftLobby;
    public event Action<IReadOnlyList<LobbyInfo>>? LobbyStatisticsReceived;
    public event Action<IReadOnlyList<RoomInfo>>? RoomListReceived;
    public event Action? CreatedRoom;
    public event Action<int, string>? CreateRoomFailed;
    public event Action? JoinedRoom;
    public event Action<int, string>? JoinRoomFailed;
    public event Action? LeftRoom;
    public event Action<RelayPlayer>? PlayerConnected;
    public event Action<RelayPlayer>? PlayerDisconnected;
    public event Action<RelayPlayer>? PlayerActivityChanged;
    public event Action<RelayPlayer, PropertyTable>? PlayerPropertiesChanged;
    public event Action<RelayPlayer>? MasterClientSwitched;
    public event Action<PropertyTable>? RoomPropertiesChanged;
    public event Action<RelayMatch>? MatchOpened;

    /// <summary>Code, content and the sender's number.</summary>
    public event Action<byte, object?, int>? EventReceived;

    /// <summary>Object, method, arguments and the sender's number.</summary>
    public event Action<string, string, IReadOnlyList<object?>, int>? CallReceived;

    public void Connect()
    {
        if (IsConnected || IsConnecting)
            return;
        IsConnecting = true;
        Ping(() =>
        {
            (IsConnecting, IsConnected) = (false, true);
            ConnectedToRelay?.Invoke();
            ConnectedToMaster?.Invoke();
        });
    }

    /// <summary>Connects again after a lost connection; false when there is no line to the server.</summary>
    public bool Reconnect()
    {
        if (!_client.IsConnected || !_client.Accounts.IsSignedIn)
            return false;
        Connect();
        return true;
    }

    public void Disconnect()
    {
        if (!IsConnected)
            return;
        if (InRoom)
            _client.Request("relay.leave", null);
        _client.Later(() => End(DisconnectCause.DisconnectByClient));
    }

    public void JoinLobby(string name) => _client.Later(() =>
    {
        CurrentLobby = name;
        JoinedLobby?.Invoke();
    });

    public void LeaveLobby() => _client.Later(() =>
    {
        CurrentLobby = null;
        LeftLobby?.Invoke();
    });

    /// <param name="filter">Like "C0 BETWEEN 900 AND 1100"; nothing lists all.</param>
    public void GetRoomList(string lobby, string? filter = null) =>
        _client.Request("relay.rooms", new List<object?> { lobby, filter }, answer => RoomListReceived?.Invoke(
            [.. ((List<object?>)answer!).Cast<List<object?>>()
                .Select(room => new RoomInfo((string)room[0]!, (int)room[1]!, (int)room[2]!, new((Dictionary<string, object?>)room[3]!)))]));

    public void GetLobbyStatistics() =>
        _client.Request("relay.lobbies", null, answer => LobbyStatisticsReceived?.Invoke(
            [.. ((List<object?>)answer!).Cast<List<object?>>().Select(lobby => new LobbyInfo((string)lobby[0]!, (int)lobby[1]!, (int)lobby[2]!))]));

    /// <param name="name">Nothing lets the server name the room.</param>
    public void CreateRoom(string? name, RoomOptions options) => Enter(name, mayCreate: true, mayJoin: false, options, null);

    public void JoinRoom(string name) => Enter(name, mayCreate: false, mayJoin: true, null, null);

    /// <param name="expectedUsers">Accounts that a place is kept for.</param>
    public void JoinOrCreateRoom(string name, RoomOptions options, IEnumerable<string>? expectedUsers = null) =>
        Enter(name, mayCreate: true, mayJoin: true, options, expectedUsers);

    /// <summary>Takes the seat again that a lost connection left empty.</summary>
    public void RejoinRoom(string name)
    {
        IsEntering = true;
        _client.Request("relay.rejoin", name, answer => Entered(answer, isNew: false), error => Refused(error, JoinRoomFailed));
    }

    public void LeaveRoom()
    {
        if (!InRoom)
            return;
        IsEntering = true;
        _client.Request("relay.leave", null, _ => HasLeft(), _ => HasLeft());
    }

    /// <summary>Merges the table into the local player's, here at once and on every machine soon.</summary>
    public void SetPlayerProperties(PropertyTable changes)
    {
        LocalPlayer.CustomProperties.Merge(changes);
        if (InRoom)
            _client.Request("relay.player", new List<object?> { changes, null });
    }

    public void SetNickname(string nickname)
    {
        LocalPlayer.Nickname = nickname;
        if (InRoom)
            _client.Request("relay.player", new List<object?> { null, nickname });
    }

    public void SetTeam(RelayTeam team)
    {
        LocalPlayer.Team = team;
        if (InRoom)
            _client.Request("relay.team", (int)team);
    }

    /// <param name="cached">Whoever joins later gets the event too.</param>
    public void RaiseEvent(byte code, object? content, bool toAll = false, bool cached = false)
    {
        if (InRoom)
            _client.Request("relay.raise", new List<object?> { (int)code, content, toAll, cached });
    }

    /// <summary>Calls a method of an object of that name on the other machines.</summary>
    public void Call(string target, string method, IReadOnlyList<object?> arguments, bool toAll = false)
    {
        if (InRoom)
            _client.Request("relay.call", new List<object?> { target, method, arguments, toAll });
    }

    /// <summary>The master starts the match: from now on this table says who plays which seat.</summary>
    /// <param name="actors">Each seat's player number; 0 for bots.</param>
    /// <param name="configuration">Handed to everybody as it is.</param>
    public void StartMatch(int[] actors, object? configuration, Action<ServiceError>? failed = null) =>
        _client.Request("relay.start", new List<object?> { actors, configuration }, failed: failed);

    internal void SetRoomProperties(PropertyTable changes)
    {
        CurrentRoom?.CustomProperties.Merge(changes);
        _client.Request("relay.room", new List<object?> { changes, null, null });
    }

    internal void SetRoomAccess(bool isOpen, bool isVisible)
    {
        if (CurrentRoom is { } room)
            (room.IsOpen, room.IsVisible) = (isOpen, isVisible);
        _client.Request("relay.room", new List<object?> { null, isOpen, isVisible });
    }

    internal void ReceiveInput(byte[] message) => _inputs.ReceiveFromChannel(message);

    internal void Dispatch()
    {
        if (IsConnected && TimeProvider.System.GetElapsedTime(_pingedAt).TotalSeconds >= PingSeconds)
            Ping(null);
    }

    private void Ping(Action? answered)
    {
        var sent = _pingedAt = TimeProvider.System.GetTimestamp();
        _client.Request("relay.hello", null, answer =>
        {
            var parts = (List<object?>)answer!;
            var roundTrip = TimeProvider.System.GetElapsedTime(sent);
            Region = (string)parts[0]!;
            RoundTripTime = (int)roundTrip.TotalMilliseconds;
            LastReceivedStamp++;
            _inputs.ServerPort = (int)parts[2]!;
            // A quicker answer knows the time better.
            if (_clockStart == 0 || roundTrip.TotalMilliseconds < 20)
                (_clockStart, _serverStart) = (TimeProvider.System.GetTimestamp(), (double)parts[1]! + roundTrip.TotalSeconds / 2);
            answered?.Invoke();
        }, error =>
        {
            if (answered is null)
                return;
            IsConnecting = false;
            FailedToConnect?.Invoke(error.Code == ServiceError.ConnectionLost ? DisconnectCause.ServerUnreachable : DisconnectCause.Refused);
        });
    }

    private void Enter(string? name, bool mayCreate, bool mayJoin, RoomOptions? options, IEnumerable<string>? expected)
    {
        IsEntering = true;
        _client.Request(
            "relay.enter",
            new List<object?> { name, mayCreate, mayJoin, CurrentLobby, options?.ToValue(),
                expected?.ToList<object?>(), LocalPlayer.Nickname, LocalPlayer.CustomProperties },
            answer => Entered(answer, isNew: mayCreate),
            error => Refused(error, mayJoin ? JoinRoomFailed : CreateRoomFailed));
    }

    private void Entered(object? answer, bool isNew)
    {
        IsEntering = false;
        var value = (List<object?>)answer!;
        var team = LocalPlayer.Team;
        CurrentRoom = new RelayRoom(this, value, LocalPlayer);
        if (isNew && CurrentRoom.Players.Count == 1)
            CreatedRoom?.Invoke();
        if (team != LocalPlayer.Team && LocalPlayer.Team == RelayTeam.None)
            SetTeam(team);
        JoinedRoom?.Invoke();
        foreach (var raised in (List<object?>)value[5]!)
            Raised((List<object?>)raised!);
    }

    private void Refused(ServiceError error, Action<int, string>? failed)
    {
        IsEntering = false;
        failed?.Invoke(error.Code, error.Message);
    }

    private void HasLeft()
    {
        IsEntering = false;
        if (CurrentRoom is null)
            return;
        ForgetRoom();
        LeftRoom?.Invoke();
        ConnectedToMaster?.Invoke();
    }

    private void End(DisconnectCause cause)
    {
        if (IsConnecting)
        {
            IsConnecting = false;
            FailedToConnect?.Invoke(cause);
        }
        if (!IsConnected)
            return;
        (IsConnected, IsEntering, CurrentLobby) = (false, false, null);
        ForgetRoom();
        if (cause != DisconnectCause.DisconnectByClient)
            ConnectionFailed?.Invoke(cause);
        DisconnectedFromRelay?.Invoke();
    }

    private void ForgetRoom()
    {
        CurrentRoom = null;
        Match = null;
        _inputs.Close();
        (LocalPlayer.ActorNumber, LocalPlayer.Team) = (-1, RelayTeam.None);
    }

    private void PlayerCame(RelayRoom room, List<object?> value)
    {
        if (room.Find((int)value[0]!) is { } back)
        {
            back.Read(value);
            PlayerActivityChanged?.Invoke(back);
            PlayerConnected?.Invoke(back);
            return;
        }
        var player = new RelayPlayer(0, isLocal: false);
        player.Read(value);
        room.Add(player);
        PlayerConnected?.Invoke(player);
    }

    private void PlayerLeft(RelayRoom room, List<object?> value)
    {
        if (room.Find((int)value[0]!) is not { } player)
            return;
        var wasInactive = player.IsInactive;
        player.IsInactive = true;
        if (value[1] is false)
            room.Remove(player.ActorNumber);
        else
            PlayerActivityChanged?.Invoke(player);
        if (!wasInactive)
            PlayerDisconnected?.Invoke(player);
    }

    private void MasterChanged(RelayRoom room, int actor)
    {
        room.MasterActor = actor;
        if (room.Find(actor) is { } master)
            MasterClientSwitched?.Invoke(master);
    }

    private void RoomChanged(RelayRoom room, List<object?> value)
    {
        var changes = new PropertyTable((Dictionary<string, object?>)value[0]!);
        room.CustomProperties.Merge(changes);
        (room.IsOpen, room.IsVisible) = ((bool)value[1]!, (bool)value[2]!);
        if (changes.Count > 0)
            RoomPropertiesChanged?.Invoke(changes);
    }

    private void PlayerChanged(RelayRoom room, List<object?> value)
    {
        if (room.Find((int)value[0]!) is not { } player)
            return;
        var changes = new PropertyTable((Dictionary<string, object?>)value[1]!);
        player.CustomProperties.Merge(changes);
        player.Nickname = (string)value[2]!;
        if (changes.Count > 0)
            PlayerPropertiesChanged?.Invoke(player, changes);
    }

    private static void TeamChanged(RelayRoom room, List<object?> value)
    {
        if (room.Find((int)value[0]!) is { } player)
            player.Team = (RelayTeam)(int)value[1]!;
    }

    private void Raised(List<object?> value) => EventReceived?.Invoke((byte)(int)value[0]!, value[1], (int)value[2]!);

    private void MatchOpens(List<object?> value)
    {
        _inputs.Open((long)value[2]!, (byte[])value[3]!);
        Match = new RelayMatch((int[])value[0]!, value[1], _inputs);
        MatchOpened?.Invoke(Match);
    }

    private void InRoomListen(string name, Action<RelayRoom, object?> listener) => _client.Listen(name, body =>
    {
        if (CurrentRoom is { } room)
            listener(room, body);
    });
}
