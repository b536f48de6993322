using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Returns the player to their seat in a room. It tries again whenever the connection is lost on the way.</summary>
public sealed class SeatReturn
{
    private string _room = "";
    private bool _isByItself;
    private Action? _connected;
    private Action? _seated;
    private Action? _refused;

    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;

    public bool IsUnderWay => _seated is not null;

    /// <param name="seated">The player is in the room again.</param>
    /// <param name="refused">The room or the seat no longer exists.</param>
    /// <param name="connected">The server answers. May be called several times.</param>
    /// <param name="isByItself">No player has asked for it.</param>
    public void Begin(string room, Action seated, Action refused, Action? connected = null, bool isByItself = false)
    {
        (_room, _seated, _refused, _connected, _isByItself) = (room, seated, refused, connected, isByItself);
        MenuRelayManager._OnJoinedRoom.AddListener(OnJoinedRoom);
        MenuRelayManager._OnRelayJoinRoomFailed.AddListener(OnJoinRoomFailed);
        Connect();
    }

    public void Cancel()
    {
        if (IsUnderWay)
            RelayUtils.Reset();
        End();
    }

    private void Connect() => RelayUtils.ConnectToRelay(RelayUtils.MainLobby, () =>
    {
        _connected?.Invoke();
        MenuRelayManager.Relay.RejoinRoom(_room, _isByItself);
    });

    private void OnJoinedRoom() => End().Seated?.Invoke();

    private void OnJoinRoomFailed(int code, string message)
    {
        // The connection was lost before the answer came, which is no refusal.
        if (code == ServiceError.ConnectionLost)
            Connect();
        else
            End().Refused?.Invoke();
    }

    private (Action? Seated, Action? Refused) End()
    {
        MenuRelayManager._OnJoinedRoom.RemoveListener(OnJoinedRoom);
        MenuRelayManager._OnRelayJoinRoomFailed.RemoveListener(OnJoinRoomFailed);
        var callbacks = (_seated, _refused);
        (_connected, _seated, _refused) = (null, null, null);
        return callbacks;
    }
}
