namespace Thornmaw.Services;

/// <summary>A meeting of players, as the server keeps it. Whatever happens in it reaches everybody in the same order.</summary>
internal sealed class Room(string name, string lobby, RoomOptions options)
{
    private const string MatchPrefix = "Casual Game ";

    private readonly List<RoomMember> _members = [];
    private readonly List<(EventRaised Event, int Bytes)> _cache = [];
    private readonly Queue<RoomMember> _latelyGone = new();
    private int _lastActor;

    public string Name { get; } = name;
    public string Lobby { get; } = lobby;
    public RoomOptions Options { get; } = options;

    /// <summary>As a timestamp.</summary>
    public required long OpenedAt { get; init; }

    /// <summary>The accounts that a place is kept for.</summary>
    public IReadOnlyCollection<string> ExpectedAccounts { get; set; } = [];

    /// <summary>Whom matchmaking has sent here, and for which team; null in a room that players have opened for themselves.</summary>
    public IReadOnlyDictionary<string, RelayTeam>? Matched { get; set; }

    /// <summary>The bots of each team. Empty unless matchmaking has sent the players here.</summary>
    public IReadOnlyDictionary<RelayTeam, TeamBots> Bots { get; set; } = new Dictionary<RelayTeam, TeamBots>();

    /// <summary>Skins that players and bots have already, so that no further bot gets them.</summary>
    public IEnumerable<string?> TakenSkins => Bots.Values.SelectMany(team => team.Skins).Concat(_members.Select(member => member.Skin));

    /// <summary>What matchmaking calls the match that this room is for; null for other rooms.</summary>
    public string? MatchName => Name.StartsWith(MatchPrefix, StringComparison.Ordinal) ? Name[MatchPrefix.Length..] : null;

    /// <summary>The exchange of inputs, from the start of the match on.</summary>
    public MatchExchange? Match { get; set; }

    public IReadOnlyList<RoomMember> Members => _members;
    public IEnumerable<RoomMember> Active => _members.Where(member => member.IsActive);

    /// <summary>More than one player has been here. A player alone can only come back to a running match.</summary>
    public bool WasShared => _lastActor > 1;

    /// <summary>The member who decides for the room.</summary>
    public RoomMember? Master { get; private set; }

    public static string NameOfMatch(string match) => MatchPrefix + match;

    public bool HasPlaceFor(string account) =>
        _members.Count + ExpectedAccounts.Distinct().Count(expected => expected != account && Find(expected) is null)
        < (Options.MaxPlayers == 0 ? Limits.RoomMembers : Options.MaxPlayers);

    public RoomMember? Find(string account) => _members.Find(member => member.Account == account);

    /// <summary>Finds a member by number, including members who have left lately.</summary>
    public RoomMember? MemberOf(int actor) => _members.Concat(_latelyGone).FirstOrDefault(member => member.Actor == actor);

    /// <summary>The member has a seat in the room's match, which isn't over.</summary>
    public bool IsPlayedBy(RoomMember member) => Match is { IsOver: false } match && match.Actors.Contains(member.Actor);

    /// <summary>When the last of the match's players went, for a while or for good, as a timestamp.</summary>
    public long DesertedSince => _members.Concat(_latelyGone).Where(IsPlayedBy).Max(member => member.AwaySince);

    public bool HasLeft(string account) => _latelyGone.Any(member => member.Account == account);

    public RoomMember Add(string account)
    {
        _members.Add(new RoomMember(++_lastActor, account));
        return _members[^1];
    }

    public void Remove(RoomMember member)
    {
        _members.Remove(member);
        _latelyGone.Enqueue(member);
        if (_latelyGone.Count > Limits.RoomMembers)
            _latelyGone.Dequeue();
        _cache.RemoveAll(cached => cached.Event.Sender == member.Actor);
    }

    /// <summary>
    /// Chooses the master; true when that is somebody else now. Spectators come after players, and members who were too
    /// slow to start the match after the others. Otherwise the present master stays, even when an earlier one comes back.
    /// </summary>
    public bool ElectMaster()
    {
        var before = Master;
        Master = Active.MinBy(member => (member.IsSpectator, member.TimesTooSlow, member != before, member.Actor));
        return Master != before;
    }

    public void Tell(IMessage news, RoomMember? except = null)
    {
        var message = Envelope.Of(0, news).ToBytes();
        foreach (var member in _members)
            if (member != except)
                member.Visitor?.Send(message);
    }

    /// <summary>Keeps the event for those who join later, in place of its sender's last one with that code.</summary>
    public void Cache(EventRaised raised, int bytes)
    {
        var others = _cache.Where(cached => cached.Event.Sender == raised.Sender && cached.Event.Code != raised.Code);
        if (others.Sum(cached => cached.Bytes) + bytes > Limits.CachedBytesPerSender)
            throw new RefusedException(RelayError.TooMuch, "The room keeps too many events of yours.");
        _cache.RemoveAll(cached => cached.Event.Sender == raised.Sender && cached.Event.Code == raised.Code);
        _cache.Add((raised, bytes));
    }

    public RoomState ToState(RoomMember reader, MatchStarted? match) => new(
        Name,
        Options,
        reader.Actor,
        Master?.Actor ?? 0,
        [.. _members.Select(member => member.ToState(Options.PublishUserId))],
        [.. _cache.Select(cached => cached.Event)],
        match);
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
    public const int NotMaster = 32745;
    public const int BadConfiguration = 32744;
    public const int NotAllowed = 32743;
}
