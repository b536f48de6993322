namespace Thornmaw.Services;

/// <summary>
/// Keeps one person from spoiling a match for those whom matchmaking has brought together. Every client waits until all in
/// the room are ready, then needs everybody's skin and ranks, and then a master who starts the match.
/// </summary>
internal sealed class MatchRoomGuard
{
    /// <summary>Far above any rank that is sold, and far below what overflows the clients' sums.</summary>
    private const int HighestRank = 10_000;

    /// <summary>Against bots, a player counts for at most so much more than the weakest. Otherwise a veteran's new friends would lose for weeks.</summary>
    private const int MostAboveWeakest = 300;

    /// <summary>The most that a room keeps besides <see cref="RoomTypes"/>. The next master needs place for a list of bots in the same table.</summary>
    private const int OtherPropertiesBytes = Limits.PropertiesBytes / 4;

    /// <summary>Every client reads these properties, and relies on their types.</summary>
    private static readonly Dictionary<string, Type> RoomTypes = new()
    {
        [RoomKeys.Red] = typeof(int),
        [RoomKeys.Blue] = typeof(int),
        [RoomKeys.Rating] = typeof(int),
        [RoomKeys.Tier] = typeof(int),
        [RoomKeys.Seed] = typeof(int),
        [RoomKeys.ExpectedUserCount] = typeof(int),
        [RoomKeys.StartTime] = typeof(float),
        [RoomKeys.BotPlayers] = typeof(string),
        [RoomKeys.Tutorial] = typeof(bool),
    };

    private static readonly Dictionary<string, Type> PlayerTypes = new()
    {
        [PlayerKeys.Spectator] = typeof(bool),
        [PlayerKeys.BackendId] = typeof(string),
        [PlayerKeys.Skin] = typeof(string),
        [PlayerKeys.Killstreak] = typeof(string),
        [PlayerKeys.Level] = typeof(int),
        [PlayerKeys.Tier] = typeof(int),
        [PlayerKeys.Rating] = typeof(int),
        [PlayerKeys.Team] = typeof(int),
        [PlayerKeys.Stats] = typeof(int[]),
    };

    /// <summary>How long a match's start waits for players who haven't arrived. Clients wait two seconds longer.</summary>
    private static readonly TimeSpan TimeToArrive = TimeSpan.FromSeconds(8);

    /// <summary>How long a player may take to get ready: a client needs two seconds. The others give up after 27.</summary>
    private static readonly TimeSpan TimeToGetReady = TimeSpan.FromSeconds(15);

    /// <summary>
    /// How long a master may take to start the match, before another player becomes master. Clients give up after 27 seconds.
    /// </summary>
    private static readonly TimeSpan TimeToStart = TimeSpan.FromSeconds(10);

    private readonly ServiceCore _core;
    private readonly Matcher _matcher;
    private readonly AccountBook _book;
    private readonly ServerContent _content;
    private readonly MatchDraws _draws;
    private readonly BotCast _cast;

    /// <summary>The rooms whose match has not begun, with the master who is to start it, and since when it could.</summary>
    private readonly Dictionary<Room, (RoomMember? Master, long Since)> _waiting = [];

    public MatchRoomGuard(ServiceCore core, Matcher matcher, AccountBook book, MatchDraws draws, ServerContent content)
    {
        (_core, _matcher, _book, _draws, _content, _cast) = (core, matcher, book, draws, content, new(content));
        core.Relay.RoomOpening += Furnish;
        core.Relay.RoomChanging += CheckRoom;
        core.Relay.MemberChanging += CheckMember;
        core.Relay.MatchStarting += CheckStart;
        core.Relay.MatchStarted += (room, _) => _waiting.Remove(room);
        core.Relay.RoomClosed += room => _waiting.Remove(room);
        core.OnTick(MoveOn);
    }

    /// <summary>The first player opens the room for all, so the server checks and corrects its settings.</summary>
    private void Furnish(Room room, string account)
    {
        // A room opened before the match is complete would be an ordinary one, in which nobody can earn anything.
        if (room.MatchName is { } match && _matcher.IsForming(match))
            throw Refusal("This match waits for more players.");
        if (TeamsOf(room.MatchName) is not { } teams)
            return;
        var opener = _book.Get(account);
        room.Matched = teams;
        room.ExpectedAccounts = teams.Keys;
        var (seed, groups) = (_draws.SeedFor(account), _matcher.BotsOf(room.MatchName!));
        room.Bots = new Dictionary<RelayTeam, TeamBots>
        {
            [RelayTeam.Red] = groups.ElementAtOrDefault(0) ?? new(seed),
            [RelayTeam.Blue] = groups.ElementAtOrDefault(1) ?? new(~seed),
        };
        room.Options.FitForMatch();
        var properties = room.Options.CustomRoomProperties;
        CheckProperties(room, properties);
        (properties[RoomKeys.Rating], properties[RoomKeys.Tier], properties[RoomKeys.Seed]) = (RatingOfBots(teams), opener["Tier"], seed);
        // Clients leave a room that says it is the tutorial's.
        properties[RoomKeys.Tutorial] = false;
    }

    /// <summary>The same whoever opens the room: a match must not depend on whose machine is quicker.</summary>
    private int RatingOfBots(Dictionary<string, RelayTeam> teams)
    {
        var ratings = teams.Keys.Select(player => _book.Get(player)["ELO"]).ToArray();
        if (teams.Values.Distinct().Count() > 1)
            return int.Max((int)ratings.Average(), LowestRatingOfStandIns(ratings.Length));
        var highest = ratings.Min() + MostAboveWeakest;
        return (int)ratings.Average(rating => int.Min(rating, highest));
    }

    /// <summary>
    /// Where players meet players, bots stand in for those who are missing. As weak as beginners need their enemies (`StatModifiers` in title.json),
    /// they would lose most matches for the smaller team. Of five friends, the team of two has one bot, and wins about half of its matches if that is
    /// strong. Of four, one player has two bots, and of three who come one after the other, too: strong ones would win most of these matches.
    /// </summary>
    private static int LowestRatingOfStandIns(int players) => players switch { 3 => 1230, 4 => 1200, _ => 1250 };

    private void CheckRoom(Room room, PropertyTable changes)
    {
        if (room.Matched is null)
            return;
        CheckProperties(room, changes);
        foreach (var key in (string[])[RoomKeys.Rating, RoomKeys.Tier, RoomKeys.Seed, RoomKeys.Tutorial])
            if (changes.ContainsKey(key))
                changes[key] = room.Options.CustomRoomProperties[key];
    }

    private void CheckProperties(Room room, PropertyTable properties)
    {
        CheckTypes(properties, RoomTypes);
        var others = room.Options.CustomRoomProperties.With(properties).Where(static pair => !RoomTypes.ContainsKey(pair.Key)).ToDictionary();
        if (Values.SizeOf(others) > OtherPropertiesBytes)
            throw Refusal("The next master could write no bots into this room.");
        if (properties.GetValueOrDefault(RoomKeys.BotPlayers) is not string text || DataNode.FromJson(text) is not { } bots)
            return;
        if (!_content.CanPlay(bots, TeamFiller.TeamSize * 2))
            throw Refusal("These bots can't play.");
        properties[RoomKeys.BotPlayers] = _cast.Correct(bots, team => room.Bots[team], room.TakenSkins).ToJson();
    }

    private void CheckMember(Room room, RoomMember member)
    {
        if (room.Matched is not { } teams)
            return;
        CheckTypes(member.Properties, PlayerTypes);
        member.Nickname = _book.PublicNameOf(member.Account);
        if (!member.IsSpectator)
            CheckPlayer(room, member, teams.GetValueOrDefault(member.Account));
        else if (member.Team != RelayTeam.None || !_book.Get(member.Account).Data.ContainsKey("DevTag"))
            throw Refusal("Only developers watch a match, and from no team.");
        if (room.Match is null)
            _waiting.TryAdd(room, default);
    }

    private void CheckPlayer(Room room, RoomMember member, RelayTeam team)
    {
        if (team == RelayTeam.None)
            throw Refusal("This match is for other players.");
        // Coming and going would keep the others from starting, and each return would bring a new number that a master could seat.
        if (room.HasLeft(member.Account))
            throw Refusal("You have left this match.");
        if (member.Team != RelayTeam.None && member.Team != team)
            throw Refusal("You play for the other team.");
        if (!member.IsReady && room.Find(member.Account) is { IsReady: true })
            throw Refusal("The others count on you by now.");
        if (member.IsReady && (_content.HeroOf(member.Skin ?? "") is null || !HasRanks(member)))
            throw Refusal("A player who is ready has a skin and four ranks.");
    }

    /// <summary>Makes the start wait for players on their way. If it were refused, the master would give up the match.</summary>
    private void CheckStart(Room room, StartMatch request)
    {
        if (room.Matched is null)
            return;
        if (request.Configuration is null)
            throw Refusal("A match needs a configuration.");
        if (IsTooEarly())
            throw new PostponedException(() => !IsTooEarly());

        bool IsTooEarly() =>
            _core.Time.GetElapsedTime(room.OpenedAt) < TimeToArrive && room.Matched.Keys.Any(account => !IsReadyOrGone(room, account));
    }

    /// <summary>A player who was away counts as gone even when back: the others may be loading without them already.</summary>
    private static bool IsReadyOrGone(Room room, string account) =>
        room.HasLeft(account) || room.Find(account) is { } member && (member == room.Master || member.IsReady || member.HasBeenAway);

    private void MoveOn()
    {
        foreach (var (room, (master, since)) in _waiting.ToArray())
        {
            // A player who isn't ready in time loses the seat to a bot, like anybody who leaves.
            if (room.Active.FirstOrDefault(IsLate) is { } late && room.Active.Any(member => member.IsReady))
                _core.Relay.Expel(late.Visitor!);
            else if (room.Master is not { IsReady: true } || room.Active.Count(member => member.IsReady) < 2)
                _waiting[room] = default;
            else if (master != room.Master)
                _waiting[room] = (room.Master, _core.Time.GetTimestamp());
            else if (_core.Time.GetElapsedTime(since) > TimeToStart)
                _core.Relay.ReplaceMaster(room);
        }

        bool IsLate(RoomMember member) => member is { IsSpectator: false, IsReady: false } && _core.Time.GetElapsedTime(member.HereSince) > TimeToGetReady;
    }

    /// <summary>
    /// A new player's own match is called "PRIVATE_", the player's id, and something that makes it unique. Such a match is
    /// allowed only where newcomers play alone first; elsewhere it would be a way to avoid other players.
    /// </summary>
    private Dictionary<string, RelayTeam>? TeamsOf(string? match) =>
        match is null ? null
        : !match.StartsWith(MatchRecords.PrivatePrefix, StringComparison.Ordinal) ? _matcher.TeamsOf(match)
        : _content.Number("GroupMatchCountThreshold", 1) != 0 ? new() { [match.Split('_')[1]] = RelayTeam.Red }
        : null;

    private static void CheckTypes(PropertyTable properties, Dictionary<string, Type> types)
    {
        foreach (var (key, value) in properties)
            if (value is not null && types.TryGetValue(key, out var type) && value.GetType() != type)
                throw Refusal($"'{key}' is no {value.GetType().Name}.");
    }

    private static bool HasRanks(RoomMember member) =>
        member.Properties.GetValueOrDefault(PlayerKeys.Stats) is int[] { Length: 4 } ranks
        && Array.TrueForAll(ranks, rank => rank is >= 0 and <= HighestRank);

    private static RefusedException Refusal(string reason) => new(RelayError.NotAllowed, reason);
}
