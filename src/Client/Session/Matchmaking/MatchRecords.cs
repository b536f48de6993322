using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Where the records of matchmaking stand in the realtime database, and how their fields are named.</summary>
internal static class MatchRecords
{
    public const string Entries = "Matches/group_entries";
    public const string Groups = "Matches/groups";
    public const string RoomCreator = "~RoomCreator";
    public const string GameCreator = "~GameCreator";

    public const string GroupId = "groupId";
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

    public static DatabaseReference Group(this DatabaseReference root, string id) => root.Child($"{Groups}/{id}");

    public static DatabaseReference GameEntry(this DatabaseReference root, string id) => root.Child($"Matches/game_entries/{id}");

    public static DatabaseReference Game(this DatabaseReference root, string id) => root.Child($"Matches/games/{id}");

    public static DatabaseReference BotList(this DatabaseReference root, string matchId) => root.Child($"Matchmaking/{matchId}/BotPlayers");

    /// <param name="squadId">Nothing for a player who comes alone.</param>
    public static string EntryJson(string playerId, string? squadId, string regionKey) =>
        Json.Write(new { backendId = playerId, groupId = squadId, regionKey });

    public static string? Text(this DataSnapshot snapshot, string path) => snapshot.Child(path).Value as string;

    /// <summary>The key of the child that holds this text.</summary>
    public static string? KeyOf(this DataSnapshot snapshot, string? text) => snapshot.Children.FirstOrDefault(child => child.Value as string == text)?.Key;

    public static List<MockRelayPlayer> GroupBots(this DataSnapshot group) => MockRelayPlayer.ReadList(group.Child(Bots).GetRawJsonValue());
}
