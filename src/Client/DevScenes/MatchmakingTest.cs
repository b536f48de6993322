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

    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public BackendAuthService AuthService { get; set; } = null!;

    public int Rank => _search.Rank;

    private RelayClient Relay => MatchServices.Relay!;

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
        Report("Connecting to Relay");
        if (!AuthService.IsLoggedIn)
            BackendManager.Login(null).CatchAndDone();
        // Replaces the connection that the boot makes, which would end with a disconnection.
        RelayUtils.Reset();
        RelayUtils.WaitForRelayConnection().CatchAndDone(OnConnectedToMaster);
    }

    public void FindMatch()
    {
        Report("Finding a Match");
        isMatching = true;
        Relay.GetRoomList(Lobby, _search.Filter);
    }

    protected override void OnInjected()
    {
        Listen(MenuRelayManager._OnReceivedRoomListUpdate, OnRoomList);
        Listen(MenuRelayManager._OnRelayJoinRoomFailed, OnJoinFailed);
        Listen(MenuRelayManager._OnJoinedRoom, () => Report(Relay.CurrentRoom!.PlayerCount > 1 ? "Successfully Joined Room" : "Room Created"));
        Listen(MenuRelayManager._OnRelayPlayerConnected, OnPlayerConnected);
    }

    private void OnConnectedToMaster()
    {
        Report("Connected to Relay");
        RelayUtils.ConnectToNewLobby(Lobby, () => Report("Connected to Lobby"));
        Report("Connecting to Lobby");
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
