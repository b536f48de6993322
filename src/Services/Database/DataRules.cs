namespace Thornmaw.Services;

/// <summary>Who may read and write what in the realtime database. What is not allowed here is refused.</summary>
internal static class DataRules
{
    private const int MaxBranchSize = 512 * 1024;
    private static readonly HashSet<string> PresenceFields = ["State", "SquadID", "Region", "matchId", "SquadInvites"];
    private static readonly HashSet<string> MatcherFields = ["backendIds", "gameEntryId"];

    public static bool MayRead(string account, ReadOnlySpan<string> path) => path switch
    {
        ["Players", _, ..] or ["Challenges", ..] or ["BattlePassRewards", ..] => true,
        ["Matches", _, _, ..] or ["Matchmaking", _, ..] => true,
        ["GameEvents", var owner, ..] => owner == account,
        _ => false,
    };

    /// <param name="tree">What stands there before the write.</param>
    /// <param name="value">The value to come; nothing removes.</param>
    public static bool MayWrite(string account, ReadOnlySpan<string> path, DataNode? tree, DataNode? value)
    {
        if (value is { Size: > MaxBranchSize })
            return false;
        return path switch
        {
            ["Players", var owner, var field, ..] when owner == account => PresenceFields.Contains(field),
            ["Players", _, "SquadInvites", _] => value?.Value is string { Length: <= 64 },
            ["GameEvents", var owner, ..] when owner == account => tree?.Find(path[..2]) is not { Size: > MaxBranchSize } || value is null,
            ["ActivityEvents", _] => value?.Value is long,
            ["Matches", "group_entries", _] => IsEntryOf(account, tree?.Find(path) ?? value) && (value is null || IsEntryOf(account, value)),
            ["Matches", "groups", _, var field, ..] when !MatcherFields.Contains(field) => IsMember(account, tree?.Find(path[..3])),
            ["Matches", "games", var game, "counter", var key] => value?.Value is long && IsMemberOfGame(account, tree, game, key),
            ["Matchmaking", _, "BotPlayers", ..] => true,
            _ => false,
        };
    }

    private static bool IsEntryOf(string account, DataNode? entry) => entry is null || entry.Find(["backendId"])?.Value is string id && id == account;

    private static bool IsMember(string account, DataNode? group) =>
        group?.Find(["backendIds"]) is { } members && members.Children.Values.Any(member => member.Value is string id && id == account);

    private static bool IsMemberOfGame(string account, DataNode? tree, string game, string key) =>
        tree?.Find(["Matches", "games", game, "groupIds", key])?.Value is string group
        && IsMember(account, tree.Find(["Matches", "groups", group]));
}
