namespace Thornmaw.Services;

/// <summary>A meeting of players, as the server keeps it. Whatever happens in it reaches everybody in the same order.</summary>
internal sealed class Room(string name, string lobby, RoomOptions options)
{
    private readonly List<RoomMember> _members = [];
    private readonly List<List<object?>> _cachedEvents = [];
    private int _lastActor;

    public string Name { get; } = name;
    public string Lobby { get; } = lobby;
    public RoomOptions Options { get; } = options;

    /// <summary>Accounts that a place is kept for.</summary>
    public HashSet<string> Expected { get; } = [];

    /// <summary>The exchange of inputs, from the start of the match on.</summary>
    public MatchExchange? Match { get; set; }

    public IReadOnlyList<RoomMember> Members => _members;
    public IEnumerable<RoomMember> Active => _members.Where(member => member.IsActive);

    /// <summary>The active member with the lowest number decides for the room.</summary>
    public RoomMember? Master => Active.MinBy(member => member.Actor);

    public IReadOnlyList<List<object?>> CachedEvents => _cachedEvents;

    public bool HasPlaceFor(string account) =>
        Options.MaxPlayers == 0
        || _members.Count + Expected.Count(expected => expected != account && !_members.Exists(member => member.Account == expected)) < Options.MaxPlayers;

    public RoomMember? Find(string account) => _members.Find(member => member.Account == account);

    public RoomMember Add(Visitor visitor)
    {
        var member = new RoomMember(++_lastActor, visitor.RequireAccount()) { Visitor = visitor };
        _members.Add(member);
        return member;
    }

    public void Remove(RoomMember member) => _members.Remove(member);

    public void Tell(string what, object? body, RoomMember? except = null)
    {
        foreach (var member in _members)
            if (member != except)
                member.Visitor?.Send(what, body);
    }

    public void Cache(List<object?> raised)
    {
        if (_cachedEvents.Count >= Limits.CachedEventsInRoom)
            throw new RefusedException(RelayError.TooMuch, "The room keeps too many events.");
        _cachedEvents.Add(raised);
    }

    public List<object?> ToValue(RoomMember reader) =>
    [
        Name,
        Options.ToValue(),
        reader.Actor,
        Master?.Actor ?? 0,
        _members.Select(object? (member) => member.ToValue(Options.PublishUserId)).ToList(),
        _cachedEvents.ToList<object?>(),
    ];
}

/// <summary>Codes for what a room refuses.</summary>
public static class RelayError
{
    public const int NameTaken = 32766;
    public const int Full = 32765;
    public const int Closed = 32764;
    public const int NotFound = 32758;
    public const int NoSeatToRejoin = 32748;
    public const int NotInRoom = 32747;
    public const int TooMuch = 32746;
}
