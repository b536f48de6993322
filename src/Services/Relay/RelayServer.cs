namespace Thornmaw.Services;

/// <summary>Rooms in which players meet: lobbies, seats, properties, teams and events, and the way into a match.</summary>
internal sealed class RelayServer : IDisposable
{
    private readonly ServiceCore _core;
    private readonly Dictionary<string, Room> _rooms = [];
    private readonly Dictionary<string, PlayedMatch> _finished = [];
    private readonly Dictionary<Visitor, Room> _roomOf = [];

    public RelayServer(ServiceCore core, ServiceOptions options)
    {
        _core = core;
        Inputs = new InputRelay(options);
        core.Handle("relay.hello", Hello);
        core.Handle("relay.rooms", ListRooms);
        core.Handle("relay.lobbies", ListLobbies);
        core.Handle("relay.enter", Enter);
        core.Handle("relay.rejoin", Rejoin);
        core.Handle("relay.leave", (visitor, _) => Leave(visitor, forGood: true));
        core.Handle("relay.room", ChangeRoom);
        core.Handle("relay.player", ChangePlayer);
        core.Handle("relay.team", ChangeTeam);
        core.Handle("relay.raise", Raise);
        core.Handle("relay.call", Call);
        core.Handle("relay.start", StartMatch);
        core.OnLeave(visitor => Leave(visitor, forGood: false));
        core.OnTick(GiveUpSeats);
    }

    /// <summary>The exchange of match input, which goes past the ordered channel.</summary>
    public InputRelay Inputs { get; }

    /// <summary>The match that the player is in, or was in last.</summary>
    public PlayedMatch? LastMatchOf(string account) =>
        _rooms.Values.FirstOrDefault(room => room.Match is not null && room.Find(account) is not null) is { } room
            ? Played(room)
            : _finished.GetValueOrDefault(account);

    public void Dispose() => Inputs.Dispose();

    private object? Hello(Visitor visitor, object? body) => new List<object?> { "local", ServerTime, Inputs.Port };

    private double ServerTime => _core.Time.GetUtcNow().ToUnixTimeMilliseconds() / 1000.0 % 1_000_000;

    private object? ListRooms(Visitor visitor, object? body)
    {
        var request = Parts(body, 2);
        var filter = RoomFilter.Parse(request[1] as string);
        return _rooms.Values
            .Where(room => room.Lobby == (string?)request[0] && room.Options is { IsVisible: true, IsOpen: true }
                && filter.Fits(room.Options.CustomRoomProperties))
            .Take(100)
            .Select(object? (room) => new List<object?>
            {
                room.Name,
                room.Members.Count,
                room.Options.MaxPlayers,
                room.Options.CustomRoomProperties.Where(pair => room.Options.CustomRoomPropertiesForLobby.Contains(pair.Key)).ToDictionary(),
            }).ToList();
    }

    private object? ListLobbies(Visitor visitor, object? body) =>
        _rooms.Values.GroupBy(room => room.Lobby)
            .Select(object? (lobby) => new List<object?> { lobby.Key, lobby.Sum(room => room.Active.Count()), lobby.Count() }).ToList();

    // One request for making, joining and both at once, so that two players who come together meet.
    private object? Enter(Visitor visitor, object? body)
    {
        var request = Parts(body, 8);
        var (name, mayCreate, mayJoin) = (request[0] as string ?? "", request[1] is true, request[2] is true);
        if (name.Length > 100)
            throw new FormatException("The room's name is too long.");
        if (_roomOf.ContainsKey(visitor))
            throw new RefusedException(RelayError.NotInRoom, "Leave the other room first.");
        var account = visitor.RequireAccount();
        var room = name.Length == 0 ? null : _rooms.GetValueOrDefault(name);
        if (room is null)
        {
            if (!mayCreate)
                throw new RefusedException(RelayError.NotFound, "Game does not exist");
            room = new Room(name.Length == 0 ? Guid.NewGuid().ToString() : name, request[3] as string ?? "", RoomOptions.FromValue(request[4]));
            foreach (var expected in (request[5] as List<object?> ?? []).OfType<string>().Take(16))
                room.Expected.Add(expected);
            _rooms.Add(room.Name, room);
        }
        else
        {
            if (!mayJoin)
                throw new RefusedException(RelayError.NameTaken, "A game with the specified id already exist.");
            if (!room.Options.IsOpen)
                throw new RefusedException(RelayError.Closed, "Game closed");
            // Somebody who comes anew while the old seat waits gets the old seat back.
            if (room.Find(account) is not null)
                return Rejoin(visitor, room.Name);
            if (!room.HasPlaceFor(account))
                throw new RefusedException(RelayError.Full, "Game full");
        }
        var member = room.Add(visitor);
        (member.Nickname, member.Properties) = (Nickname(request[6]), PropertyTable.From(request[7]));
        Seat(visitor, room, member);
        return room.ToValue(member);
    }

    private object? Rejoin(Visitor visitor, object? body)
    {
        if (body is not string name || !_rooms.TryGetValue(name, out var room))
            throw new RefusedException(RelayError.NotFound, "Game does not exist");
        if (room.Find(visitor.RequireAccount()) is not { } member)
            throw new RefusedException(RelayError.NoSeatToRejoin, "There is no seat of yours in this game.");
        if (member.Visitor is { } old && old != visitor)
        {
            _roomOf.Remove(old);
            old.Close();
        }
        member.Visitor = visitor;
        Seat(visitor, room, member);
        return room.ToValue(member);
    }

    private void Seat(Visitor visitor, Room room, RoomMember member)
    {
        _roomOf[visitor] = room;
        room.Tell("relay.joined", member.ToValue(room.Options.PublishUserId), except: member);
        if (room.Match is { } match)
            InviteToMatch(room, match, member);
    }

    private object? Leave(Visitor visitor, bool forGood)
    {
        if (!_roomOf.Remove(visitor, out var room))
            return null;
        var member = room.Members.First(member => member.Visitor == visitor);
        var master = room.Master;
        member.Visitor = null;
        if (room.Match is { } match)
        {
            match.Leave(member.Actor);
            _finished[member.Account] = Played(room);
        }
        member.GoneUntil = forGood || room.Options.PlayerTtl == 0
            ? 0
            : _core.Time.GetTimestamp() + room.Options.PlayerTtl * _core.Time.TimestampFrequency / 1000;
        if (member.GoneUntil == 0)
            room.Remove(member);
        if (!room.Active.Any())
        {
            Close(room);
            return null;
        }
        room.Tell("relay.left", new List<object?> { member.Actor, member.GoneUntil != 0 });
        if (room.Master != master)
            room.Tell("relay.master", room.Master!.Actor);
        return null;
    }

    private object? ChangeRoom(Visitor visitor, object? body)
    {
        var (room, request) = (RoomOf(visitor), Parts(body, 3));
        var changes = PropertyTable.From(request[0]);
        room.Options.CustomRoomProperties.Merge(changes);
        room.Options.IsOpen = request[1] as bool? ?? room.Options.IsOpen;
        room.Options.IsVisible = request[2] as bool? ?? room.Options.IsVisible;
        PropertyTable.From(new Dictionary<string, object?>(room.Options.CustomRoomProperties));
        room.Tell("relay.room", new List<object?> { changes, room.Options.IsOpen, room.Options.IsVisible });
        return null;
    }

    private object? ChangePlayer(Visitor visitor, object? body)
    {
        var (room, request) = (RoomOf(visitor), Parts(body, 2));
        var member = MemberOf(room, visitor);
        var changes = PropertyTable.From(request[0]);
        member.Properties.Merge(changes);
        PropertyTable.From(new Dictionary<string, object?>(member.Properties));
        if (request[1] is string)
            member.Nickname = Nickname(request[1]);
        room.Tell("relay.player", new List<object?> { member.Actor, changes, member.Nickname });
        return null;
    }

    private object? ChangeTeam(Visitor visitor, object? body)
    {
        var room = RoomOf(visitor);
        var member = MemberOf(room, visitor);
        if (body is not int team || !Enum.IsDefined((RelayTeam)team))
            throw new FormatException("There is no such team.");
        member.Team = (RelayTeam)team;
        room.Tell("relay.team", new List<object?> { member.Actor, team });
        return null;
    }

    private object? Raise(Visitor visitor, object? body)
    {
        var (room, request) = (RoomOf(visitor), Parts(body, 4));
        var member = MemberOf(room, visitor);
        if (request[0] is not int code || code is < 0 or > 199)
            throw new FormatException("An event needs a code from 0 to 199.");
        var raised = new List<object?> { code, request[1], member.Actor };
        if (request[3] is true)
            room.Cache(raised);
        room.Tell("relay.raised", raised, except: request[2] is true ? null : member);
        return null;
    }

    private object? Call(Visitor visitor, object? body)
    {
        var (room, request) = (RoomOf(visitor), Parts(body, 4));
        var member = MemberOf(room, visitor);
        room.Tell("relay.called", new List<object?> { request[0], request[1], request[2], member.Actor }, except: request[3] is true ? null : member);
        return null;
    }

    // The master says who plays which seat; from then on that table holds, whoever comes or goes.
    private object? StartMatch(Visitor visitor, object? body)
    {
        var (room, request) = (RoomOf(visitor), Parts(body, 2));
        if (room.Master?.Visitor != visitor)
            throw new RefusedException(RelayError.NotInRoom, "Only the room's master starts the match.");
        if (room.Match is not null)
            throw new RefusedException(RelayError.NameTaken, "The match has started already.");
        if (request[0] is not int[] { Length: > 0 and <= 16 } actors)
            throw new FormatException("The table of players is missing.");
        room.Match = Inputs.Open(actors, request[1]);
        foreach (var member in room.Members)
            InviteToMatch(room, room.Match, member);
        return null;
    }

    private static void InviteToMatch(Room room, MatchExchange match, RoomMember member)
    {
        if (member.Visitor is not { } visitor)
            return;
        var ticket = match.Admit(member.Actor, visitor);
        visitor.Send("relay.match", new List<object?> { match.Actors, match.Configuration, ticket.Number, ticket.Key });
    }

    private void GiveUpSeats()
    {
        var now = _core.Time.GetTimestamp();
        foreach (var room in _rooms.Values.ToArray())
            foreach (var member in room.Members.ToArray())
            {
                if (member.IsActive || member.GoneUntil > now)
                    continue;
                room.Remove(member);
                room.Tell("relay.left", new List<object?> { member.Actor, false });
            }
    }

    private void Close(Room room)
    {
        foreach (var member in room.Members)
            if (room.Match is not null)
                _finished[member.Account] = Played(room);
        if (room.Match is { } match)
            Inputs.Close(match);
        _rooms.Remove(room.Name);
    }

    private static PlayedMatch Played(Room room) =>
        new(room.Name, room.Match!.Seconds, [.. room.Members.Select(member => member.Account)]);

    private Room RoomOf(Visitor visitor) =>
        _roomOf.GetValueOrDefault(visitor) ?? throw new RefusedException(RelayError.NotInRoom, "You are in no room.");

    private static RoomMember MemberOf(Room room, Visitor visitor) => room.Members.First(member => member.Visitor == visitor);

    private static string Nickname(object? value) => value is string { Length: <= 40 } name ? name : "";

    private static List<object?> Parts(object? body, int count) =>
        body is List<object?> parts && parts.Count == count ? parts : throw new FormatException($"The request needs {count} parts.");
}
