namespace Thornmaw.Services;

/// <summary>
/// Rooms in which players meet: lobbies, seats, properties, teams and events, and the way into a match. Changes of a room
/// can't be undone, so every handler makes all of its checks before it changes anything.
/// </summary>
internal sealed class RelayServer : IDisposable
{
    private const int ListLength = 100;
    private const int NicknameLength = 40;
    private const int HighestEventCode = 199;

    private readonly TimeProvider _time;
    private readonly Dictionary<string, Room> _rooms = [];
    private readonly Dictionary<Visitor, (Room Room, RoomMember Member)> _placeOf = [];
    private readonly List<(Room Room, RoomMember Member)> _away = [];

    public RelayServer(ServiceCore core, ServiceOptions options)
    {
        _time = options.Time;
        Inputs = new InputRelay(options);
        core.Handle<Ping, Pong>((_, _) => new("local", _time.GetUtcNow().ToUnixTimeMilliseconds() / 1000.0 % 1_000_000, Inputs.Port));
        core.Handle<ListRooms, RoomInfo[]>(ListRooms);
        core.Handle<ListLobbies, LobbyInfo[]>(ListLobbies);
        core.Handle<EnterRoom, RoomState>(Enter);
        core.Handle<RejoinRoom, RoomState>(Rejoin);
        core.Handle<FindSeat, bool>((visitor, request) => MayComeBack(request.Room, visitor.RequireAccount()));
        core.Handle<LeaveRoom>((visitor, request) => Leave(visitor, forGood: !request.MayComeBack));
        core.Handle<ChangeRoom>(ChangeRoom);
        core.Handle<ChangePlayer>(ChangePlayer);
        core.Handle<ChangeTeam>(ChangeTeam);
        core.Handle<RaiseEvent>(Raise);
        core.Handle<CallMethod>(Call);
        core.Handle<StartMatch>(StartMatch);
        core.OnLeave(visitor => Leave(visitor, forGood: false));
        core.OnTick(GiveUpSeats);
    }

    /// <summary>The exchange of match input, which doesn't wait for other requests.</summary>
    public InputRelay Inputs { get; }

    /// <summary>Somebody is about to open a room; a listener may still correct its settings or refuse.</summary>
    public event Action<Room, string>? RoomOpening;

    /// <summary>The master is about to change the room's properties; a listener may still correct or refuse them.</summary>
    public event Action<Room, PropertyTable>? RoomChanging;

    /// <summary>Somebody enters or changes. A listener gets the member as it would be, and may correct or refuse it.</summary>
    public event Action<Room, RoomMember>? MemberChanging;

    /// <summary>The master wants the match to begin; a listener may still refuse it.</summary>
    public event Action<Room, StartMatch>? MatchStarting;

    /// <summary>Turns the master's request to start a match into the one that everybody plays, or refuses it.</summary>
    public Func<Room, StartMatch, StartMatch> PrepareMatch { get; set; } = (_, request) => request;

    public event Action<Room, MatchExchange>? MatchStarted;

    public event Action<Room>? RoomClosed;

    public Room? RoomOf(Visitor visitor) => _placeOf.GetValueOrDefault(visitor).Room;

    public bool IsMasterOf(string room, string account) => _rooms.GetValueOrDefault(room)?.Master?.Account == account;

    /// <summary>A match runs in the room, and the player is in it or may come back to it.</summary>
    public bool KeepsSeat(string room, string account) => _rooms.GetValueOrDefault(room) is { Match: not null } && MayComeBack(room, account);

    /// <summary>Takes the seat away for good, and ends the line so that its client knows.</summary>
    public void Expel(Visitor visitor)
    {
        Leave(visitor, forGood: true);
        visitor.CutOff();
    }

    /// <summary>Lets somebody else be the room's master.</summary>
    public void ReplaceMaster(Room room)
    {
        room.Master!.TimesTooSlow++;
        if (room.ElectMaster())
            room.Tell(new MasterChanged(room.Master!.Actor));
    }

    /// <summary>The server stops, so nobody comes back any more.</summary>
    public void CloseRooms()
    {
        foreach (var room in _rooms.Values.ToArray())
            Close(room);
    }

    public void Dispose() => Inputs.Dispose();

    private RoomInfo[] ListRooms(Visitor visitor, ListRooms request)
    {
        var filter = RoomFilter.Parse(request.Filter);
        return
        [
            .. _rooms.Values
                .Where(room => room.Lobby == request.Lobby && room.Options is { IsVisible: true, IsOpen: true })
                .Where(room => filter.Fits(room.Options.CustomRoomProperties))
                .Take(ListLength)
                .Select(room => new RoomInfo(room.Name, room.Members.Count, room.Options.MaxPlayers, room.Options.ListedProperties())),
        ];
    }

    private LobbyInfo[] ListLobbies(Visitor visitor, ListLobbies request) =>
    [
        .. _rooms.Values.GroupBy(room => room.Lobby)
            .Select(lobby => new LobbyInfo(lobby.Key, lobby.Sum(room => room.Active.Count()), lobby.Count()))
            .OrderByDescending(lobby => lobby.PlayerCount)
            .Take(ListLength),
    ];

    private RoomState Enter(Visitor visitor, EnterRoom request)
    {
        RequireNames([request.Name ?? "", request.Lobby, .. request.ExpectedUsers]);
        RequireNoRoom(visitor);
        var account = visitor.RequireAccount();
        if (_rooms.TryGetValue(request.Name ?? "", out var room))
        {
            if (!request.MayJoin)
                throw new RefusedException(RelayError.NameTaken, "A game with the specified id already exist.");
            // Somebody who comes anew while the old seat waits gets the old seat back.
            if (room.Find(account) is { } old)
                return Seat(visitor, room, old);
            if (!room.Options.IsOpen)
                throw new RefusedException(RelayError.Closed, "Game closed");
            if (!room.HasPlaceFor(account))
                throw new RefusedException(RelayError.Full, "Game full");
        }
        else
        {
            var options = request.Options?.WithinLimits() ?? throw new RefusedException(RelayError.NotFound, "Game does not exist");
            var name = string.IsNullOrEmpty(request.Name) ? Guid.NewGuid().ToString() : request.Name;
            room = new Room(name, request.Lobby, options)
            {
                OpenedAt = _time.GetTimestamp(),
                ExpectedAccounts = [.. request.ExpectedUsers.Take(Limits.RoomMembers)],
            };
            RoomOpening?.Invoke(room, account);
            // A listener may have added to the table. With one that is too large to read, nobody else could enter. Keys without a value
            // go: they would take the place of what the next master writes.
            options.CustomRoomProperties = new PropertyTable().With(options.CustomRoomProperties);
        }
        var entering = new RoomMember(0, account) { Properties = request.Properties, Nickname = Shortened(request.Nickname) };
        MemberChanging?.Invoke(room, entering);
        _rooms[room.Name] = room;
        var member = room.Add(account);
        (member.Nickname, member.Properties, member.HereSince) = (entering.Nickname, entering.Properties, _time.GetTimestamp());
        return Seat(visitor, room, member);
    }

    private RoomState Rejoin(Visitor visitor, RejoinRoom request)
    {
        if (!_rooms.TryGetValue(request.Name, out var room))
            throw new RefusedException(RelayError.NotFound, "Game does not exist");
        if (room.Find(visitor.RequireAccount()) is not { } member)
            throw new RefusedException(RelayError.NoSeatToRejoin, "There is no seat of yours in this game.");
        RequireNoRoom(visitor);
        // The player has taken the seat in a second window. If both came back by themselves, they would cut each other off for ever.
        if (request.IsByItself && member.IsActive)
            throw new RefusedException(RelayError.NoSeatToRejoin, "You play this game in another window.");
        return Seat(visitor, room, member);
    }

    private RoomState Seat(Visitor visitor, Room room, RoomMember member)
    {
        // The player's old line may not have timed out yet.
        if (member.Visitor is { } old)
        {
            _placeOf.Remove(old);
            old.CutOff();
            room.Match?.Leave(member.Actor);
        }
        _away.Remove((room, member));
        member.Visitor = visitor;
        _placeOf[visitor] = (room, member);
        room.Tell(new PlayerJoined(member.ToState(room.Options.PublishUserId)), except: member);
        if (room.ElectMaster())
            room.Tell(new MasterChanged(room.Master!.Actor), except: member);
        return room.ToState(member, room.Match?.Admit(member.Actor, visitor));
    }

    private void Leave(Visitor visitor, bool forGood)
    {
        if (!_placeOf.Remove(visitor, out var place))
            return;
        var (room, member) = place;
        var mayComeBack = !forGood && room.Options.PlayerTtl > 0 && (room.WasShared || room.Match is not null);
        (member.Visitor, member.AwaySince, visitor.Seat) = (null, _time.GetTimestamp(), null);
        room.Match?.Leave(member.Actor);
        if (mayComeBack)
        {
            // Apart from running matches, an account keeps one seat at most, or abandoned rooms would pile up.
            foreach (var older in _away.FindAll(other => other.Member.Account == member.Account && !other.Room.IsPlayedBy(other.Member)))
                GiveUp(older);
            _away.Add(place);
        }
        else
            Remove(place);
        if (room.Members.Count == 0)
        {
            Close(room);
            return;
        }
        var hasNewMaster = room.ElectMaster();
        room.Tell(new PlayerLeft(member.Actor, mayComeBack));
        if (hasNewMaster && room.Master is { } master)
            room.Tell(new MasterChanged(master.Actor));
    }

    private void ChangeRoom(Visitor visitor, ChangeRoom request)
    {
        var (room, member) = PlaceOf(visitor);
        var options = room.Options;
        var (isOpen, isVisible) = (request.IsOpen ?? options.IsOpen, request.IsVisible ?? options.IsVisible);
        if (request.Changes.Count == 0 && (isOpen, isVisible) == (options.IsOpen, options.IsVisible))
            return;
        if (room.Master != member)
            throw new RefusedException(RelayError.NotMaster, "Only the room's master changes the room.");
        RoomChanging?.Invoke(room, request.Changes);
        options.CustomRoomProperties = options.CustomRoomProperties.With(request.Changes);
        // Rooms of matchmaking stay open and hidden, whatever their master asks for.
        if (room.Matched is null)
            (options.IsOpen, options.IsVisible) = (isOpen, isVisible);
        room.Tell(new RoomChanged(request.Changes, options.IsOpen, options.IsVisible));
    }

    private void ChangePlayer(Visitor visitor, ChangePlayer request)
    {
        var (room, member) = PlaceOf(visitor);
        var changed = member.With(properties: member.Properties.With(request.Changes), nickname: Shortened(request.Nickname ?? member.Nickname));
        MemberChanging?.Invoke(room, changed);
        (member.Properties, member.Nickname) = (changed.Properties, changed.Nickname);
        room.Tell(new PlayerChanged(member.Actor, request.Changes, member.Nickname));
    }

    private void ChangeTeam(Visitor visitor, ChangeTeam request)
    {
        var (room, member) = PlaceOf(visitor);
        MemberChanging?.Invoke(room, member.With(request.Team));
        member.Team = request.Team;
        room.Tell(new TeamChanged(member.Actor, member.Team));
    }

    private void Raise(Visitor visitor, RaiseEvent request)
    {
        var (room, member) = PlaceOf(visitor);
        if (request.Code is < 0 or > HighestEventCode)
            throw new FormatException($"An event needs a code from 0 to {HighestEventCode}.");
        var bytes = RequireSmall(request.Content);
        var raised = new EventRaised(request.Code, request.Content, member.Actor);
        if (request.IsCached)
            room.Cache(raised, bytes);
        room.Tell(raised, except: request.ToAll ? null : member);
    }

    private void Call(Visitor visitor, CallMethod request)
    {
        var (room, member) = PlaceOf(visitor);
        RequireNames([request.Target, request.Method]);
        RequireSmall(request.Arguments);
        room.Tell(new MethodCalled(request.Target, request.Method, request.Arguments, member.Actor), except: request.ToAll ? null : member);
    }

    // From now on the table of who plays which seat is fixed, whoever comes or goes.
    private void StartMatch(Visitor visitor, StartMatch request)
    {
        var (room, member) = PlaceOf(visitor);
        // A master who was replaced for being too slow may have been about to start the match.
        if (room.Master != member && member.TimesTooSlow == 0)
            throw new RefusedException(RelayError.NotMaster, "Only the room's master starts the match.");
        if (room.Match is not null)
            throw new RefusedException(RelayError.NameTaken, "The match has started already.");
        if (request.Actors.Length is 0 or > Limits.RoomMembers)
            throw new FormatException("The table of players is missing.");
        RequireSmall(request.Configuration);
        MatchStarting?.Invoke(room, request);
        request = PrepareMatch(room, request);
        foreach (var player in room.Members.Where(member => request.Actors.Contains(member.Actor)).ToArray())
            LeaveOtherMatches(player, room);
        var match = new MatchExchange(Inputs, request.Actors, request.Configuration, _time);
        MatchStarted?.Invoke(room, match);
        Inputs.Open(room.Match = match);
        foreach (var present in room.Active)
            present.Visitor!.Send(match.Admit(present.Actor, present.Visitor));
    }

    /// <summary>Takes the player out of any other running match, since nobody can play two at once.</summary>
    private void LeaveOtherMatches(RoomMember player, Room room)
    {
        var others = _rooms.Values.Where(other => other != room).Select(other => (Room: other, Member: other.Find(player.Account)!))
            .Where(other => other.Member is not null && other.Room.IsPlayedBy(other.Member)).ToArray();
        // The player lost the connection to this room before its match began, and plays elsewhere by now. That match goes on.
        if (!player.IsActive && others.Any(other => other.Member.IsActive))
        {
            GiveUp((room, player));
            return;
        }
        foreach (var other in others)
        {
            if (other.Member.Visitor is { } line)
                Expel(line);
            else
                GiveUp(other);
        }
    }

    private bool MayComeBack(string room, string account) =>
        _rooms.GetValueOrDefault(room) is { } open && open.Find(account) is { } member && (open.Match is null || open.IsPlayedBy(member));

    private void GiveUpSeats()
    {
        foreach (var place in _away.FindAll(place => !IsKept(place.Room, place.Member)))
            GiveUp(place);
    }

    /// <summary>A match keeps all seats while anybody plays. After that, time runs from when the last player left.</summary>
    private bool IsKept(Room room, RoomMember member)
    {
        var since = member.AwaySince;
        if (room.IsPlayedBy(member))
        {
            if (room.Active.Any(room.IsPlayedBy))
                return true;
            since = room.DesertedSince;
        }
        return _time.GetElapsedTime(since).TotalMilliseconds < room.Options.PlayerTtl;
    }

    private void GiveUp((Room Room, RoomMember Member) place)
    {
        _away.Remove(place);
        Remove(place);
        place.Room.Tell(new PlayerLeft(place.Member.Actor, MayComeBack: false));
        if (place.Room.Members.Count == 0)
            Close(place.Room);
    }

    private static void Remove((Room Room, RoomMember Member) place)
    {
        place.Room.Match?.GiveUp(place.Member.Actor);
        place.Room.Remove(place.Member);
    }

    private void Close(Room room)
    {
        if (room.Match is { } match)
            Inputs.Close(match);
        _rooms.Remove(room.Name);
        RoomClosed?.Invoke(room);
    }

    private (Room Room, RoomMember Member) PlaceOf(Visitor visitor) =>
        _placeOf.TryGetValue(visitor, out var place) ? place : throw new RefusedException(RelayError.NotInRoom, "You are in no room.");

    private void RequireNoRoom(Visitor visitor)
    {
        if (_placeOf.ContainsKey(visitor))
            throw new RefusedException(RelayError.NotInRoom, "Leave the other room first.");
    }

    private static void RequireNames(string[] names)
    {
        if (names.Any(name => name.Length > Limits.NameLength))
            throw new FormatException($"A name has at most {Limits.NameLength} letters.");
    }

    /// <summary>Returns the size in bytes.</summary>
    private static int RequireSmall(object? content) =>
        Values.SizeOf(content) is var bytes and <= Limits.EventBytes ? bytes : throw new RefusedException(RelayError.TooMuch, "This is too much to pass on.");

    private static string Shortened(string nickname) => nickname.Length <= NicknameLength ? nickname : nickname[..NicknameLength];
}
