using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Finds a room by rating in the relay's own lobby, without the matcher. The game's Battle button does not use it.</summary>
public sealed class MatchmakingManager : Behaviour
{
    private readonly RatingSearch _search = new();
    private bool isMatching;
    private bool isInitial;

    /// <summary>No room fits, so the player should open one.</summary>
    public static BrakkaAction OnCreateRoom { get; private set; } = new();

    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;

    public int Rank => _search.Rank;

    private static string Lobby => $"Ranked Game{BundleVersionCode.GetBundleVersion()}";

    private RelayClient Relay => MatchServices.Relay!;

    public void StartMatchmaking(int rank)
    {
        _search.Rank = rank;
        Relay.SetPlayerProperties(new() { [PlayerKeys.Rating] = rank });
        Log.Information($"Starting Matchmaking with Rank: {rank}");
        MenuRelayManager._OnLobbyStatisticsUpdate.AddOnce(InitialCheck);
        Listen(MenuRelayManager._OnReceivedRoomListUpdate, OnRoomList);
        Listen(MenuRelayManager._OnRelayJoinRoomFailed, OnJoinFailed);
        Listen(MenuRelayManager._OnJoinedRoom, OnJoinedRoom);
        Relay.GetLobbyStatistics();
    }

    protected override void OnCreated() => OnCreateRoom = new();

    private static void CreateRoom(string reason)
    {
        Log.Information(reason);
        OnCreateRoom.Invoke();
    }

    private void InitialCheck(IReadOnlyList<LobbyInfo> lobbies)
    {
        var lobby = lobbies.FirstOrDefault(static lobby => lobby.Name == Lobby);
        if (lobby is { PlayerCount: > 0 })
            WaitAndTryAgain();
        else if (lobby is not { RoomCount: > 0 })
            CreateRoom("No Rooms and No Players searching, creating room.");
        else
        {
            isInitial = true;
            Relay.GetRoomList(Lobby, _search.WidestFilter);
        }
    }

    private void OnRoomList(IReadOnlyList<RoomInfo> rooms)
    {
        if (isInitial)
        {
            isInitial = false;
            if (rooms.Count > 0)
                WaitAndTryAgain();
            else
                CreateRoom("No Rooms in max Bounds and and No Players searching, creating room.");
        }
        else if (isMatching)
            JoinFirstOf(rooms);
    }

    private void JoinFirstOf(IReadOnlyList<RoomInfo> rooms)
    {
        if (rooms.Count > 0)
        {
            Log.Information("Rooms Found, Attempting to Join");
            Relay.JoinRoom(rooms[0].Name);
        }
        else if (_search.TryAgain(static status => Log.Information(status)))
            WaitAndTryAgain();
        else
            OnCreateRoom.Invoke();
    }

    private void OnJoinFailed(int code, string message)
    {
        if (!isMatching)
            return;
        Log.Information("Failed to Join Room, Returning to Find Room");
        WaitAndTryAgain();
    }

    private void OnJoinedRoom()
    {
        if (isMatching)
            Log.Information("Successfully Joined Room");
        isMatching = false;
    }

    private void WaitAndTryAgain() => Delay(RatingSearch.RetrySeconds, () =>
    {
        Log.Information("Finding a Match");
        isMatching = true;
        Relay.GetRoomList(Lobby, _search.Filter);
    });
}
