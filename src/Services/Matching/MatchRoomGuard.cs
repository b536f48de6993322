namespace Thornmaw.Services;

/// <summary>
/// Keeps one person from spoiling a match for those whom matchmaking has brought together. Every client waits until all in
/// the room are ready, and then needs everybody's skin and ranks.
/// </summary>
internal sealed class MatchRoomGuard
{
    private const string PrivatePrefix = "PRIVATE_";

    /// <summary>Far above any rank that is sold, and far below what overflows the clients' sums.</summary>
    private const int HighestRank = 10_000;

    /// <summary>A game needs two seconds for it, and gives the whole match up after about 27.</summary>
    private static readonly TimeSpan TimeToGetReady = TimeSpan.FromSeconds(15);

    private readonly ServiceCore _core;
    private readonly Matcher _matcher;
    private readonly AccountBook _book;
    private readonly ServerContent _content;
    private readonly Dictionary<Room, Dictionary<string, RelayTeam>> _teamsOf = [];

    public MatchRoomGuard(ServiceCore core, Matcher matcher, AccountBook book, ServerContent content)
    {
        (_core, _matcher, _book, _content) = (core, matcher, book, content);
        core.Relay.MemberChanging += Check;
        core.Relay.RoomClosed += room => _teamsOf.Remove(room);
        core.OnTick(ExpelDawdlers);
    }

    private void Check(Room room, RoomMember member)
    {
        if ((_teamsOf.GetValueOrDefault(room) ?? TeamsOf(room.MatchName)) is not { } teams)
            return;
        if (!member.IsSpectator)
            CheckPlayer(room, member, teams.GetValueOrDefault(member.Account));
        else if (member.Team != RelayTeam.None || !_book.Get(member.Account).Data.ContainsKey("DevTag"))
            throw Refusal("Only developers watch a match, and from no team.");
        _teamsOf[room] = teams;
    }

    private void CheckPlayer(Room room, RoomMember member, RelayTeam team)
    {
        if (team == RelayTeam.None)
            throw Refusal("This match is for other players.");
        if (member.Team != RelayTeam.None && member.Team != team)
            throw Refusal("You play for the other team.");
        if (!member.IsReady && room.Find(member.Account) is { IsReady: true })
            throw Refusal("The others count on you by now.");
        if (member.IsReady && (_content.HeroOf(member.Skin ?? "") is null || !HasRanks(member)))
            throw Refusal("A player who is ready has a skin and four ranks.");
    }

    /// <summary>The others fill the seat with a bot, as they do for anybody who leaves.</summary>
    private void ExpelDawdlers()
    {
        foreach (var room in _teamsOf.Keys)
        {
            if (room.Match is null && room.Active.FirstOrDefault(IsLate) is { } late && room.Active.Any(member => member.IsReady))
                _core.Relay.Expel(late.Visitor!);
        }

        bool IsLate(RoomMember member) => member is { IsSpectator: false, IsReady: false } && _core.Time.GetElapsedTime(member.HereSince) > TimeToGetReady;
    }

    /// <summary>A new player's own match is called "PRIVATE_", the player's id, and something that makes it unique.</summary>
    private Dictionary<string, RelayTeam>? TeamsOf(string? match) =>
        match is null ? null
        : match.StartsWith(PrivatePrefix, StringComparison.Ordinal) ? new() { [match.Split('_')[1]] = RelayTeam.Red }
        : _matcher.TeamsOf(match);

    private static bool HasRanks(RoomMember member) =>
        member.Properties.GetValueOrDefault("Stats") is int[] { Length: 4 } ranks && Array.TrueForAll(ranks, rank => rank is >= 0 and <= HighestRank);

    private static RefusedException Refusal(string reason) => new(RelayError.NotAllowed, reason);
}
