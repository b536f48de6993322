namespace Thornmaw.Services;

/// <summary>
/// How players and the matcher talk through the realtime database: where the records stand, how their fields are named, and what the
/// counters in them mean.
/// </summary>
public static class MatchRecords
{
    /// <summary>How long a group waits for players, and a game for a second group. Their creators count the seconds.</summary>
    public const int GroupWaitSeconds = 10;

    /// <inheritdoc cref="GroupWaitSeconds"/>
    public const int GameWaitSeconds = 15;

    // A counter beyond the wait tells the matcher not to wait for more players.
    public const int CloseGroupCounter = GroupWaitSeconds + 1;
    public const int CloseGameCounter = GameWaitSeconds + 1;

    /// <summary>The group counter that also asks for a game against bots.</summary>
    public const int VersusBotsCounter = GroupWaitSeconds + 2;

    /// <summary>Begins the name of a match that somebody plays alone; the player's id follows.</summary>
    public const string PrivatePrefix = "PRIVATE_";

    public const string Matches = "Matches";
    public const string GroupEntries = "group_entries";
    public const string Groups = "groups";
    public const string GameEntries = "game_entries";
    public const string Games = "games";

    public const string BackendId = "backendId";
    public const string GroupId = "groupId";
    public const string RegionKey = "regionKey";
    public const string Members = "backendIds";
    public const string DisplayNames = "displayNames";
    public const string Skins = "skins";
    public const string Joined = "joined";
    public const string Counter = "counter";
    public const string Bots = "Bots";
    public const string IsSquad = "isSquad";
    public const string PlayerCount = "playerCount";
    public const string GameEntryId = "gameEntryId";
    public const string GameId = "gameId";
    public const string GroupIds = "groupIds";
    public const string ReadyToBegin = "readyToBegin";

    /// <summary>The first seat of a group. Its player counts how long the group waits.</summary>
    public const string RoomCreator = "~RoomCreator";

    /// <summary>The first group of a game, which is the red team.</summary>
    public const string GameCreator = "~GameCreator";

    /// <summary>The seats of a group, in the order in which they are filled.</summary>
    public static IReadOnlyList<string> Seats { get; } = [RoomCreator, "~Player1", "~Player2"];

    /// <summary>The groups of a game, in the order in which they come.</summary>
    public static IReadOnlyList<string> GroupKeys { get; } = [GameCreator, "~Group1"];

    public static DatabaseReference NewEntry(this DatabaseReference root) => root.Child($"{Matches}/{GroupEntries}").Push();

    public static DatabaseReference Group(this DatabaseReference root, string id) => root.Child($"{Matches}/{Groups}/{id}");

    public static DatabaseReference GameEntry(this DatabaseReference root, string id) => root.Child($"{Matches}/{GameEntries}/{id}");

    public static DatabaseReference Game(this DatabaseReference root, string id) => root.Child($"{Matches}/{Games}/{id}");

    public static DatabaseReference BotList(this DatabaseReference root, string matchId) => root.Child($"Matchmaking/{matchId}/BotPlayers");

    /// <param name="squadId">Null for a player who comes alone.</param>
    public static string EntryJson(string playerId, string? squadId, string regionKey)
    {
        var entry = new Dictionary<string, string> { [BackendId] = playerId, [RegionKey] = regionKey };
        if (squadId is not null)
            entry.Add(GroupId, squadId);
        return Json.Write(entry);
    }

    public static string? Text(this DataSnapshot snapshot, string path) => snapshot.Child(path).Value as string;

    /// <summary>The key of the child that holds this text.</summary>
    public static string? KeyOf(this DataSnapshot snapshot, string? text) => snapshot.Children.FirstOrDefault(child => child.Value as string == text)?.Key;
}
