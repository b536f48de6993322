using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Takes a player who accepts the offer back into the stored room and its match.</summary>
public sealed class RejoinScreenMediator : WindowMediator
{
    /// <summary>A stuck server may never answer, though the line to it stands.</summary>
    private const float PatienceSeconds = 30;

    private bool rejoining;
    private Routine? _patience;

    [Inject] public RejoinScreenView View { get; set; } = null!;
    [Inject] public IRejoinScreenService RejoinService { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;
    [Inject] public LockstepGameService LockstepGameService { get; set; } = null!;
    [Inject] public SeatReturn SeatReturn { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    protected override void OnRegister()
    {
        Listen(View.RejoinConfirmButton.OnClick, RejoinConfirmed, Until.Destroyed);
        Listen(View.RejoinCloseButton.OnClick, RejoinDenied, Until.Destroyed);
        Listen(View.RejoinFailedConfirmButton.OnClick, RejoinFailConfirm, Until.Destroyed);
        Listen(MenuRelayManager._OnFailedToConnectToRelay, _ => OnServerUnreachable(), Until.Destroyed);
        Listen(MenuRelayManager._OnConnectionFail, _ => OnServerUnreachable(), Until.Destroyed);
        // This can't wait for the HUD's mediator, which may not exist yet when a short catch-up ends.
        Listen(BrakkaUIMediator.PlayerRejoinOver, RejoinService.HideMessage, Until.Destroyed);
    }

    private void RejoinConfirmed()
    {
        rejoining = true;
        ShowRejoining();
        // After a second request, the server would first seat the player and then refuse, and the refusal would end the match.
        if (!SeatReturn.IsUnderWay)
            SeatReturn.Begin(StoredRoom.Name, seated: OnJoinedRoomSuccess, refused: JoinFailed, connected: ShowRejoining);
    }

    private void ShowRejoining()
    {
        HidePrompt();
        RejoinService.ShowMessage();
        _patience?.Stop();
        _patience = Delay(PatienceSeconds, OnServerUnreachable);
    }

    // Connecting goes on, because the seat may still be there. The prompt returns so that the player can give up.
    private void OnServerUnreachable()
    {
        if (!rejoining)
            return;
        RejoinService.HideMessage();
        RejoinService.ShowPrompt();
        View.ServerSilence.SetActive(true);
    }

    private void HidePrompt()
    {
        RejoinService.HidePrompt();
        View.ServerSilence.SetActive(false);
    }

    private void RejoinFailConfirm() => RejoinService.HideFailed();

    private void RejoinDenied()
    {
        rejoining = false;
        SeatReturn.Cancel();
        ForgetMatch();
        HidePrompt();
    }

    private void OnJoinedRoomSuccess()
    {
        rejoining = false;
        // The prompt may have returned before this answer came.
        ShowRejoining();
        try
        {
            LockstepGameService.ReJoinGame(StoredRoom.Name, isAIEnabled: true, onError: _ => LoadingFailed());
            LoadingScreen.SetTipText("Rejoining your match...");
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

    private void JoinFailed()
    {
        rejoining = false;
        ForgetMatch();
        HidePrompt();
        RejoinService.HideMessage();
        RejoinService.ShowFailed();
    }

    private void ForgetMatch()
    {
        MenuRelayManager.OnCantReconnectToRoom();
        // The match may have ended while it was offered, and have paid since the account was read.
        PlayerAccountData.RefreshPlayerAccountData()
            .Done(rejected: static failure => Log.Warning($"The account could not be read again: {failure.Report()}"));
    }
}
