using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Forwards everything that the relay reports, as events for services and screens.</summary>
public sealed class MenuRelayManager : Behaviour
{
    public readonly BrakkaAction _OnConnectedToRelay = new();
    public readonly BrakkaAction _OnDisconnectedFromRelay = new();
    public readonly BrakkaAction<DisconnectCause> _OnFailedToConnectToRelay = new();

    /// <summary>An established connection was lost.</summary>
    public readonly BrakkaAction<DisconnectCause> _OnConnectionFail = new();

    /// <summary>The client is connected and in no room: after connecting, and after leaving a room.</summary>
    public readonly BrakkaAction _OnConnectedToMaster = new();

    public readonly BrakkaAction _OnJoinedLobby = new();
    public readonly BrakkaAction _OnLeftLobby = new();
    public readonly BrakkaAction<IReadOnlyList<LobbyInfo>> _OnLobbyStatisticsUpdate = new();
    public readonly BrakkaAction<IReadOnlyList<RoomInfo>> _OnReceivedRoomListUpdate = new();
    public readonly BrakkaAction _OnCreatedRoom = new();

    /// <summary>The refusal's code and message.</summary>
    public readonly BrakkaAction<int, string> _OnRelayCreateRoomFailed = new();

    public readonly BrakkaAction _OnJoinedRoom = new();
    public readonly BrakkaAction _OnLeftRoom = new();

    /// <summary>The refusal's code and message.</summary>
    public readonly BrakkaAction<int, string> _OnRelayJoinRoomFailed = new();

    public readonly BrakkaAction<RelayPlayer> _OnRelayPlayerConnected = new();
    public readonly BrakkaAction<RelayPlayer> _OnRelayPlayerDisconnected = new();
    public readonly BrakkaAction<RelayPlayer, PropertyTable> _OnRelayPlayerPropertiesChanged = new();
    public readonly BrakkaAction<RelayPlayer> _OnMasterClientSwitched = new();
    public readonly BrakkaAction<PropertyTable> _OnRelayCustomRoomPropertiesChanged = new();
    public readonly BrakkaAction<RelayPlayer> _OnRelayPlayerActivityChanged = new();

    /// <summary>The player is back in the room of an unfinished match.</summary>
    public readonly BrakkaAction _OnReconnectToRoom = new();

    /// <summary>The player has declined to rejoin, or the room has refused.</summary>
    public readonly BrakkaAction _OnCantReconnectToRoom = new();

    private static MenuRelayManager? _instance;

    /// <summary>The first manager that was created.</summary>
    public static MenuRelayManager? Instance => _instance.OrNothing();

    /// <summary>For matchmaking, which follows the relay of its own manager. Everybody else finds it in <see cref="MatchServices"/>.</summary>
    public RelayClient Relay { get; private set; } = null!;

    /// <summary>The relay's region, such as "eu"; empty until the relay has been reached once.</summary>
    public string RegionKey => Relay.Region;

    public void OnReconnectToRoom() => _OnReconnectToRoom.Invoke();

    public void OnCantReconnectToRoom() => _OnCantReconnectToRoom.Invoke();

    /// <summary>To be called once. The listeners are never removed, as relay and manager last as long as the program.</summary>
    public void Follow(RelayClient relay)
    {
        Relay = relay;
        Relay.ConnectedToRelay += _OnConnectedToRelay.Invoke;
        Relay.DisconnectedFromRelay += _OnDisconnectedFromRelay.Invoke;
        Relay.FailedToConnect += _OnFailedToConnectToRelay.Invoke;
        Relay.ConnectionFailed += _OnConnectionFail.Invoke;
        Relay.ConnectedToMaster += _OnConnectedToMaster.Invoke;
        Relay.JoinedLobby += _OnJoinedLobby.Invoke;
        Relay.LeftLobby += _OnLeftLobby.Invoke;
        Relay.LobbyStatisticsReceived += _OnLobbyStatisticsUpdate.Invoke;
        Relay.RoomListReceived += _OnReceivedRoomListUpdate.Invoke;
        Relay.CreatedRoom += _OnCreatedRoom.Invoke;
        Relay.CreateRoomFailed += _OnRelayCreateRoomFailed.Invoke;
        Relay.JoinedRoom += _OnJoinedRoom.Invoke;
        Relay.LeftRoom += _OnLeftRoom.Invoke;
        Relay.JoinRoomFailed += _OnRelayJoinRoomFailed.Invoke;
        Relay.PlayerConnected += _OnRelayPlayerConnected.Invoke;
        Relay.PlayerDisconnected += _OnRelayPlayerDisconnected.Invoke;
        Relay.PlayerPropertiesChanged += _OnRelayPlayerPropertiesChanged.Invoke;
        Relay.MasterClientSwitched += _OnMasterClientSwitched.Invoke;
        Relay.RoomPropertiesChanged += _OnRelayCustomRoomPropertiesChanged.Invoke;
        Relay.PlayerActivityChanged += _OnRelayPlayerActivityChanged.Invoke;
    }

    protected override void OnCreated() => _instance = Instance ?? this;
}
