using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Tries out a search for rooms by rating in the relay's own lobby, and writes each step into a status line.</summary>
public sealed class MatchmakingTest : View
{
    private const string Lobby = "Ranked Game";
    private const int RoomSize = 6;

    public Text DebugText = null!;

    private readonly RatingSearch _search = new();
    private bool isMatching;
    private bool _isConnecting;

    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;

    public int Rank => _search.Rank;

    private RelayClient Relay => MenuRelayManager.Relay;

    /// <summary>A text that is no number, as while typing, leaves the rating as it was.</summary>
    public void SetRank(string num)
    {
        if (int.TryParse(num, CultureInfo.InvariantCulture, out var rank))
            _search.Rank = rank;
    }

    /// <summary>The relay knows the player by the sign-in; the id only names the local player.</summary>
    public void Connect(string backendId)
    {
        Relay.SetPlayerProperties(new() { [PlayerKeys.Rating] = Rank });
        Relay.LocalPlayer.UserId = backendId;
        _isConnecting = true;
        Report("Connecting to Relay");
        if (Relay.IsConnected)
            OnConnectedToMaster();
        else
            Relay.Connect();
    }

    public void FindMatch()
    {
        Report("Finding a Match");
        isMatching = true;
        Relay.GetRoomList(Lobby, _search.Filter);
    }

    protected override void OnInjected()
    {
        Listen(MenuRelayManager._OnConnectedToMaster, OnConnectedToMaster);
        Listen(MenuRelayManager._OnJoinedLobby, OnJoinedLobby);
        Listen(MenuRelayManager._OnReceivedRoomListUpdate, OnRoomList);
        Listen(MenuRelayManager._OnRelayJoinRoomFailed, OnJoinFailed);
        Listen(MenuRelayManager._OnJoinedRoom, () => Report(Relay.CurrentRoom!.PlayerCount > 1 ? "Successfully Joined Room" : "Room Created"));
        Listen(MenuRelayManager._OnRelayPlayerConnected, OnPlayerConnected);
    }

    private void OnConnectedToMaster()
    {
        if (!_isConnecting)
            return;
        Report("Connected to Relay");
        Relay.JoinLobby(Lobby);
        Report("Connecting to Lobby");
    }

    private void OnJoinedLobby()
    {
        if (_isConnecting)
            Report("Connected to Lobby");
    }

    private void OnRoomList(IReadOnlyList<RoomInfo> rooms)
    {
        if (!isMatching)
            return;
        if (rooms.Count > 0)
        {
            Report("Rooms Found, Attempting to Join");
            Relay.JoinRoom(rooms[0].Name);
        }
        else if (_search.TryAgain(Report))
            Delay(RatingSearch.RetrySeconds, FindMatch);
        else
            Relay.CreateRoom(null, new()
            {
                MaxPlayers = RoomSize,
                CustomRoomProperties = { [RoomKeys.Rating] = Rank },
                CustomRoomPropertiesForLobby = [RoomKeys.Rating],
            });
    }

    private void OnJoinFailed(int code, string message)
    {
        Report("Failed to Join Room, Returning to Find Room");
        Delay(RatingSearch.RetrySeconds, FindMatch);
    }

    private void OnPlayerConnected(RelayPlayer player) =>
        Report($"Player Joined! Rank: {player.CustomProperties.GetValueOrDefault(PlayerKeys.Rating)} Total Players: {Relay.CurrentRoom!.PlayerCount}");

    private void Report(string status) => DebugText.Value = status;
}
