using static Thornmaw.Services.MatchRecords;

namespace Thornmaw.Services;

/// <summary>
/// Who may read and write what in the realtime database. What is not allowed here is refused. Every place has its type and
/// its size, so that nothing grows without bound and every reader can take what it finds.
/// </summary>
internal sealed class DataRules(AccountBook book, RelayServer relay, ServerContent content)
{
    private const int RecordSize = 4 * 1024;
    private const int BatchSize = 128 * 1024;

    /// <summary>Two, as a player's new search for a match may begin before the last one's entry has gone.</summary>
    private const int EntriesPerPlayer = 2;

    public static bool MayRead(string account, ReadOnlySpan<string> path) => path switch
    {
        ["Players", _, ..] or ["Challenges", ..] or ["BattlePassRewards", ..] => true,
        [Matches, _, _, ..] or ["Matchmaking", _, ..] => true,
        ["GameEvents", var owner, ..] => owner == account,
        _ => false,
    };

    /// <param name="tree">What stands there before the write.</param>
    /// <param name="value">The value to come; null removes the node.</param>
    public bool MayWrite(string account, ReadOnlySpan<string> path, DataNode? tree, DataNode? value) => path switch
    {
        ["Players", var invited, "SquadInvites", _] when value is not null => MayInvite(invited, path, tree, value),
        ["Players", var owner, .. var field] => owner == account && MayWritePresence(field, value),
        ["GameEvents", var owner] => owner == account && value is null,
        ["GameEvents", var owner, "events"] => owner == account && Fits(value, BatchSize),
        ["ActivityEvents", _] => value?.Value is long && tree?.Find(path) is null,
        [Matches, GroupEntries, _] => MayWriteEntry(account, tree?.Find(path[..2]), tree?.Find(path), value),
        [Matches, Groups, _, .. var field] when tree?.Find(path[..3]) is { } group =>
            SeatIn(group, account) is { } seat && MayWriteGroup(field, group, seat, value),
        [Matches, Games, var game, Counter, var key] => value?.Value is long && IsMemberOfGame(account, tree, game, key),
        ["Matchmaking", var match, "BotPlayers"] => Fits(value, RecordSize) && relay.IsMasterOf(Room.NameOfMatch(match), account),
        _ => false,
    };

    public static string? OwnerOfEntry(DataNode entry) => entry.Find([BackendId])?.Value as string;

    private static bool MayWritePresence(ReadOnlySpan<string> field, DataNode? value) => field switch
    {
        ["State"] => value is null or { Value: long and >= 0 and <= 3 },
        ["SquadID" or "Region" or "matchId"] => value is null || IsName(value),
        ["SquadInvites"] or ["SquadInvites", _] or ["Season", _, "Rewards"] => value is null,
        _ => false,
    };

    private bool MayInvite(string invited, ReadOnlySpan<string> path, DataNode? tree, DataNode squad) =>
        IsName(squad) && tree?.Find(path) is null && tree?.Find(path[..3]) is not { Children.Count: >= Limits.SquadInvites } && book.Exists(invited);

    private static bool MayWriteEntry(string account, DataNode? entries, DataNode? old, DataNode? value)
    {
        if (old is not null && OwnerOfEntry(old) != account)
            return false;
        if (value is null)
            return true;
        return OwnerOfEntry(value) == account
            && value.Children.All(field => field.Key is BackendId or GroupId or RegionKey && IsName(field.Value))
            && (old is not null || (entries?.Children.Values.Count(entry => OwnerOfEntry(entry) == account) ?? 0) < EntriesPerPlayer);
    }

    private bool MayWriteGroup(ReadOnlySpan<string> field, DataNode group, string ownSeat, DataNode? value) => field switch
    {
        [DisplayNames or Skins, var seat] => seat == ownSeat && (value is null || IsName(value)),
        [Counter or PlayerCount] => ownSeat == RoomCreator && value?.Value is long,
        [IsSquad] => value?.Value is false,
        // Only when the group is complete: before that, bots would take seats and skins from players who may still join.
        [Bots] => group.Find([GameEntryId]) is not null && content.CanPlay(value, Seats.Count - group.Find([Members])!.Children.Count),
        _ => false,
    };

    private static bool IsName(DataNode value) => value.Value is string { Length: <= Limits.NameLength };

    private static bool Fits(DataNode? value, int size) => value is null || value.Size <= size;

    private static string? SeatIn(DataNode? group, string account) =>
        group?.Find([Members])?.Children.FirstOrDefault(seat => seat.Value.Value as string == account).Key;

    private static bool IsMemberOfGame(string account, DataNode? tree, string game, string key) =>
        tree?.Find([Matches, Games, game, GroupIds, key])?.Value is string group && SeatIn(tree.Find([Matches, Groups, group]), account) is not null;
}
