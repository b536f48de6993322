using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The room of the last match, kept in the preferences so that a player who was thrown out can come back to it.</summary>
public static class StoredRoom
{
    public const string RoomKey = "LastJoinedRoomID";
    public const string LobbyKey = "LastJoinedLobbyID";
    public const string LobbyTypeKey = "LastJoinedLobbyType";
    public const string TimeKey = "LastJoinedTime";
    public const string MatchIdKey = "MatchID";

    private const string PlayerKey = "LastJoinedPlayerID";
    private const int FilteredLobbyType = 2;
    private static readonly TimeSpan OfferedFor = TimeSpan.FromMinutes(30);

    /// <summary>Empty when there is no match to come back to.</summary>
    public static string Name => Preferences.GetString(RoomKey);

    /// <summary>The room of the match that started last, whether it can be rejoined or not.</summary>
    public static string MatchId => Preferences.GetString(MatchIdKey);

    /// <summary>
    /// Stores the room of a match that starts. It is not offered for rejoining if nobody else is in it, because it closes when
    /// its player leaves, nor to spectators, who have no seat to return to.
    /// </summary>
    public static void Track(RelayClient relay)
    {
        if (relay.CurrentRoom is not { } room)
            return;
        if (room.PlayerCount > 1 && relay.LocalPlayer.Team != RelayTeam.None)
        {
            Preferences.SetString(RoomKey, room.Name);
            Preferences.SetString(LobbyKey, relay.CurrentLobby ?? "");
            Preferences.SetInt(LobbyTypeKey, FilteredLobbyType);
            Preferences.SetString(TimeKey, Json.Write<JsonDateTime>(ServerConnection.Require().UtcNow));
            Preferences.SetString(PlayerKey, relay.LocalPlayer.UserId);
        }
        Preferences.SetString(MatchIdKey, room.Name);
        // Saved at once, because a game that is killed can't save on exit.
        Preferences.Save();
    }

    /// <summary>Whether a rejoin is worth offering. Each server gives the player another id, so a room of another server is not.</summary>
    public static bool CanRejoin(string? playerId)
    {
        if (Name == "" || Preferences.GetString(PlayerKey) != playerId)
            return false;
        try
        {
            return ServerConnection.Require().UtcNow - (DateTime)Json.Read<JsonDateTime>(Preferences.GetString(TimeKey)) < OfferedFor;
        }
        catch (Exception fault) when (fault is FormatException or ArgumentOutOfRangeException)
        {
            return false;
        }
    }

    public static void Forget()
    {
        if (Name == "")
            return;
        Preferences.SetString(RoomKey, "");
        Preferences.Save();
    }
}
