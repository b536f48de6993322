using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Takes a player who accepts the offer back into the stored room, and starts its match again from there.</summary>
public sealed class RejoinScreenMediator : WindowMediator
{
    private bool rejoining;

    [Inject] public RejoinScreenView View { get; set; } = null!;
    [Inject] public IRejoinScreenService RejoinService { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;
    [Inject] public LockstepGameService LockstepGameService { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;

    protected override void OnRegister()
    {
        Listen(View.RejoinConfirmButton.OnClick, RejoinConfirmed, Until.Destroyed);
        Listen(View.RejoinCloseButton.OnClick, RejoinDenied, Until.Destroyed);
        Listen(View.RejoinFailedConfirmButton.OnClick, RejoinFailConfirm, Until.Destroyed);
        Listen(MenuRelayManager._OnJoinedRoom, OnJoinedRoomSuccess, Until.Destroyed);
        Listen(MenuRelayManager._OnRelayJoinRoomFailed, OnJoinRoomFailed, Until.Destroyed);
        Listen(MenuRelayManager._OnFailedToConnectToRelay, _ => OnServerUnreachable(), Until.Destroyed);
        Listen(MenuRelayManager._OnConnectionFail, _ => OnServerUnreachable(), Until.Destroyed);
        // Heard here, because a short catch-up is over before the HUD has its mediator.
        Listen(BrakkaUIMediator.PlayerRejoinOver, RejoinService.HideMessage, Until.Destroyed);
    }

    private void RejoinConfirmed()
    {
        rejoining = true;
        ShowRejoining();
        RelayUtils.ConnectToRelay(RelayUtils.MainLobby, () =>
        {
            ShowRejoining();
            MenuRelayManager.Relay.RejoinRoom(StoredRoom.Name);
        });
    }

    private void ShowRejoining()
    {
        RejoinService.HidePrompt();
        RejoinService.ShowMessage();
        View.ServerSilence.SetActive(false);
    }

    // The seat may still be waiting, so connecting goes on. The prompt comes back for the player to give up with.
    private void OnServerUnreachable()
    {
        if (!rejoining)
            return;
        RejoinService.HideMessage();
        RejoinService.ShowPrompt();
        View.ServerSilence.SetActive(true);
    }

    private void RejoinFailConfirm() => RejoinService.HideFailed();

    private void RejoinDenied()
    {
        if (rejoining)
            RelayUtils.Reset();
        rejoining = false;
        MenuRelayManager.OnCantReconnectToRoom();
        RejoinService.HidePrompt();
        View.ServerSilence.SetActive(false);
    }

    private void OnJoinedRoomSuccess()
    {
        if (!rejoining)
            return;
        try
        {
            LockstepGameService.ReJoinGame(StoredRoom.Name, isAIEnabled: true, onError: _ => LoadingFailed());
            LoadingScreen.SetTipText("Rejoining your match...");
            rejoining = false;
            PlayerAFKUI.promptShowing = true;
        }
        catch (InvalidOperationException fault)
        {
            Log.Exception(fault, this);
            JoinFailed();
        }
    }

    private void LoadingFailed()
    {
        PlayerAFKUI.promptShowing = false;
        RejoinService.HideMessage();
    }

    private void OnJoinRoomFailed(int code, string message)
    {
        if (!rejoining)
            return;
        // The line was cut before the room could answer, so nobody has refused anything.
        if (code == ServiceError.ConnectionLost)
            RejoinConfirmed();
        else
            JoinFailed();
    }

    private void JoinFailed()
    {
        rejoining = false;
        RelayUtils.Reset();
        MenuRelayManager.OnCantReconnectToRoom();
        RejoinService.HideMessage();
        RejoinService.ShowFailed();
    }
}
