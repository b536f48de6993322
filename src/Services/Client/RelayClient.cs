namespace Thornmaw.Services;

/// <summary>Why a relay connection ended or was never made.</summary>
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

    /// <summary>The latest request to enter or leave a room, until it is answered.</summary>
    private IMessage? _move;

    private long _pingedAt;
    private long? _clockStart;
    private double _serverStart;

    internal RelayClient(ServiceClient client)
    {
        _client = client;
        _inputs = new RelayInputLine(client);
        ListenInRoom<PlayerJoined>(PlayerCame);
        ListenInRoom<PlayerLeft>(PlayerLeft);
        ListenInRoom<MasterChanged>(MasterChanged);
        ListenInRoom<RoomChanged>(RoomChanged);
        ListenInRoom<PlayerChanged>(PlayerChanged);
        ListenInRoom<TeamChanged>((room, news) => room.Find(news.Actor)?.Team = news.Team);
        ListenInRoom<EventRaised>((_, raised) => Raised(raised));
        ListenInRoom<MethodCalled>((_, call) => CallReceived?.Invoke(call.Target, call.Method, call.Arguments, call.Sender));
        ListenInRoom<MatchStarted>((_, started) =>
        {
            OpenMatch(started);
            MatchOpened?.Invoke(Match!);
        });
    }

    public bool IsConnecting { get; private set; }
    public bool IsConnected { get; private set; }
    public bool IsConnectedAndReady => IsConnected && !IsEntering;

    /// <summary>A request to enter or leave a room is on its way.</summary>
    public bool IsEntering => _move is not null;

    public bool InRoom => CurrentRoom is not null;
    public RelayRoom? CurrentRoom { get; private set; }
    public string? CurrentLobby { get; private set; }
    public RelayPlayer LocalPlayer { get; } = new(-1, isLocal: true);
    public bool IsMasterClient => CurrentRoom is { } room && room.MasterActor == LocalPlayer.ActorNumber;
    public RelayPlayer? MasterClient => CurrentRoom?.Find(CurrentRoom.MasterActor);

    /// <summary>Short name of the place where the server stands, like "eu".</summary>
    public string Region { get; private set; } = "";

    /// <summary>Seconds on the clock that all clients share.</summary>
    public double ServerTime => _clockStart is { } start ? _serverStart + _client.Time.GetElapsedTime(start).TotalSeconds : 0;

    /// <summary>Milliseconds.</summary>
    public int RoundTripTime { get; private set; }

    /// <summary>Where the server takes match input as datagrams; 0 when it takes none.</summary>
    public int DatagramPort => _inputs.ServerPort;

    internal int? DatagramDetour { set => _inputs.Detour = value; }

    /// <summary>Counts up with every message from the server; it stands still when the line is dead.</summary>
    public int LastReceivedStamp => _client.ReceivedCount + _inputs.ReceivedCount;

    /// <summary>The match that the room's master has started: its seats, configuration and channel for inputs.</summary>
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

    /// <summary>Connects to the relay. While the line to the server is cut, this waits for it to come back.</summary>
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

    public void Disconnect() => Disconnect(keepsSeat: false);

    /// <param name="keepsSeat">The room keeps the seat for a while, as after a lost connection.</param>
    public void Disconnect(bool keepsSeat)
    {
        if (!IsConnected)
            return;
        if (InRoom || IsEntering)
            _client.Request(new LeaveRoom(keepsSeat));
        _client.Later(() => End(DisconnectCause.DisconnectByClient));
    }

    public void JoinLobby(string name) => _client.Later(() =>
    {
        CurrentLobby = name;
        JoinedLobby?.Invoke();
    });

    /// <param name="filter">Like "C0 BETWEEN 900 AND 1100"; null lists all rooms.</param>
    public void GetRoomList(string lobby, string? filter = null) =>
        _client.Request<RoomInfo[]>(new ListRooms(lobby, filter), rooms => RoomListReceived?.Invoke(rooms));

    public void GetLobbyStatistics() => _client.Request<LobbyInfo[]>(new ListLobbies(), lobbies => LobbyStatisticsReceived?.Invoke(lobbies));

    /// <param name="name">Null lets the server choose a name.</param>
    public void CreateRoom(string? name, RoomOptions options) => Enter(name, mayJoin: false, options, null);

    public void JoinRoom(string name) => Enter(name, mayJoin: true, null, null);

    /// <param name="expectedUsers">Accounts that a place is kept for.</param>
    public void JoinOrCreateRoom(string name, RoomOptions options, IEnumerable<string>? expectedUsers = null) =>
        Enter(name, mayJoin: true, options, expectedUsers);

    /// <summary>Takes the seat again that a lost connection left empty.</summary>
    /// <param name="isByItself">No player has asked for it. If they play in another window meanwhile, that one keeps the seat.</param>
    public void RejoinRoom(string name, bool isByItself = false) =>
        Enter(new RejoinRoom(name, isByItself), mayCreate: false, error => JoinRoomFailed?.Invoke(error.Code, error.Message));

    /// <summary>Asks whether <see cref="RejoinRoom"/> would lead back into a match. Needs no connection to the relay.</summary>
    public void FindSeat(string room, Action<bool> answered, Action<ServiceError> failed) => _client.Request(new FindSeat(room), answered, failed);

    /// <summary>Gives the seat up.</summary>
    public void LeaveRoom()
    {
        if (!InRoom)
            return;
        var request = _move = new LeaveRoom(MayComeBack: false);
        _client.Request(request, Left, _ => Left());

        void Left()
        {
            Answered(request);
            HasLeft();
        }
    }

    /// <summary>Merges the table into the local player's, here at once and on every machine soon.</summary>
    public void SetPlayerProperties(PropertyTable changes)
    {
        // Callers may pass the player's own table, from which the merge removes the nulls that the other machines need.
        var copy = new PropertyTable(changes);
        LocalPlayer.CustomProperties.Merge(copy);
        SendInRoom(new ChangePlayer(copy));
    }

    public void SetNickname(string nickname)
    {
        LocalPlayer.Nickname = nickname;
        SendInRoom(new ChangePlayer([], nickname));
    }

    public void SetTeam(RelayTeam team)
    {
        LocalPlayer.Team = team;
        SendInRoom(new ChangeTeam(team));
    }

    /// <param name="cached">Whoever joins later gets the event too: the newest one of each sender and code.</param>
    public void RaiseEvent(byte code, object? content, bool toAll = false, bool cached = false) => SendInRoom(new RaiseEvent(code, content, toAll, cached));

    /// <summary>Calls a method of an object of that name on the other machines.</summary>
    public void Call(string target, string method, IReadOnlyList<object?> arguments, bool toAll = false) =>
        SendInRoom(new CallMethod(target, method, arguments, toAll));

    /// <summary>The master starts the match: from now on this table says who plays which seat.</summary>
    /// <param name="actors">Each seat's player number; 0 for bots.</param>
    /// <param name="configuration">What <see cref="PublishedConfiguration"/> wrote. Without one the server only exchanges inputs, and pays nothing.</param>
    public void StartMatch(int[] actors, object? configuration, Action<ServiceError>? failed = null) =>
        _client.Request(new StartMatch(actors, configuration), failed: failed);

    internal void ChangeRoom(ChangeRoom request, Action done, Action<ServiceError> refused) => _client.Request(request, done, refused);

    internal void ReceiveInput(byte[] message) => _inputs.ReceiveFromChannel(message);

    internal void LineEnded() => End(DisconnectCause.ConnectionLost);

    internal void AccountChanged()
    {
        _move = null;
        HasLeft();
    }

    internal void Dispatch()
    {
        if (IsConnected && _client.Time.GetElapsedTime(_pingedAt).TotalSeconds >= PingSeconds)
            Ping(null);
    }

    /// <param name="connected">Set for the first ping, by which the client connects.</param>
    private void Ping(Action? connected)
    {
        var sent = _pingedAt = _client.Time.GetTimestamp();
        _client.Request<Pong>(new Ping(), pong =>
        {
            var roundTrip = _client.Time.GetElapsedTime(sent);
            (Region, RoundTripTime, _inputs.ServerPort) = (pong.Region, (int)roundTrip.TotalMilliseconds, pong.DatagramPort);
            // The quicker the answer, the more exact the server's time in it.
            if (_clockStart is null || roundTrip.TotalMilliseconds < 20)
                (_clockStart, _serverStart) = (_client.Time.GetTimestamp(), pong.ServerTime + roundTrip.TotalSeconds / 2);
            connected?.Invoke();
        }, error =>
        {
            if (connected is null)
                return;
            IsConnecting = false;
            FailedToConnect?.Invoke(error.Code == ServiceError.ConnectionLost ? DisconnectCause.ServerUnreachable : DisconnectCause.Refused);
        }, waitsForLine: true);
    }

    private void Enter(string? name, bool mayJoin, RoomOptions? options, IEnumerable<string>? expected) => Enter(
        new EnterRoom(name, mayJoin, CurrentLobby ?? "", options, [.. expected ?? []], LocalPlayer.Nickname, LocalPlayer.CustomProperties),
        mayCreate: options is not null,
        error => (mayJoin ? JoinRoomFailed : CreateRoomFailed)?.Invoke(error.Code, error.Message));

    private void Enter(IMessage request, bool mayCreate, Action<ServiceError> failed)
    {
        _move = request;
        _client.Request<RoomState>(request, state =>
        {
            // The client has disconnected meanwhile, and has told the server that it leaves the room.
            if (!IsEntering)
                return;
            Answered(request);
            Entered(state, mayCreate);
        }, error =>
        {
            Answered(request);
            failed(error);
        });
    }

    // An answer to an earlier request must not end the wait for the latest one.
    private void Answered(IMessage request) => _move = _move == request ? null : _move;

    private void Entered(RoomState state, bool mayCreate)
    {
        var team = LocalPlayer.Team;
        CurrentRoom = new RelayRoom(this, state, LocalPlayer);
        if (state.Match is { } running)
            OpenMatch(running);
        if (mayCreate && CurrentRoom.Players.Count == 1)
            CreatedRoom?.Invoke();
        if (team != LocalPlayer.Team && LocalPlayer.Team == RelayTeam.None)
            SetTeam(team);
        JoinedRoom?.Invoke();
        foreach (var raised in state.CachedEvents)
            Raised(raised);
        if (Match is { } match)
            MatchOpened?.Invoke(match);
    }

    private void HasLeft()
    {
        if (CurrentRoom is null)
            return;
        ForgetRoom();
        LeftRoom?.Invoke();
        ConnectedToMaster?.Invoke();
    }

    private void End(DisconnectCause cause)
    {
        if (!IsConnected)
            return;
        var wasInLobby = CurrentLobby is not null;
        (IsConnected, _move, CurrentLobby) = (false, null, null);
        ForgetRoom();
        if (wasInLobby)
            LeftLobby?.Invoke();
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

    private void PlayerCame(RelayRoom room, PlayerJoined news)
    {
        var known = room.Find(news.Member.Actor);
        var player = known ?? new RelayPlayer(0, isLocal: false);
        player.Read(news.Member);
        room.Add(player);
        if (known is not null)
            PlayerActivityChanged?.Invoke(player);
        PlayerConnected?.Invoke(player);
    }

    private void PlayerLeft(RelayRoom room, PlayerLeft news)
    {
        if (room.Find(news.Actor) is not { } player)
            return;
        var wasInactive = player.IsInactive;
        player.IsInactive = true;
        if (news.MayComeBack)
            PlayerActivityChanged?.Invoke(player);
        else
            room.Remove(player.ActorNumber);
        if (!wasInactive)
            PlayerDisconnected?.Invoke(player);
    }

    private void MasterChanged(RelayRoom room, MasterChanged news)
    {
        room.MasterActor = news.Actor;
        if (room.Find(news.Actor) is { } master)
            MasterClientSwitched?.Invoke(master);
    }

    private void RoomChanged(RelayRoom room, RoomChanged news)
    {
        room.Apply(news);
        if (news.Changes.Count > 0)
            RoomPropertiesChanged?.Invoke(news.Changes);
    }

    private void PlayerChanged(RelayRoom room, PlayerChanged news)
    {
        if (room.Find(news.Actor) is not { } player)
            return;
        player.CustomProperties.Merge(news.Changes);
        player.Nickname = news.Nickname;
        if (news.Changes.Count > 0)
            PlayerPropertiesChanged?.Invoke(player, news.Changes);
    }

    private void Raised(EventRaised raised) => EventReceived?.Invoke((byte)raised.Code, raised.Content, raised.Sender);

    private void OpenMatch(MatchStarted started)
    {
        _inputs.Open(started.Ticket, started.Key);
        Match = new RelayMatch(started.Id, started.Actors, started.Configuration, _inputs);
    }

    private void SendInRoom(IMessage request)
    {
        if (InRoom)
            _client.Request(request);
    }

    private void ListenInRoom<T>(Action<RelayRoom, T> listener) where T : IMessage => _client.Listen<T>(news =>
    {
        if (CurrentRoom is { } room)
            listener(room, news);
    });
}
