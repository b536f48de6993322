using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

// A match that has lost its connection waits behind a panel, and goes on by itself when the connection is back.
public sealed partial class BrakkaUIMediator
{
    [Inject] public SeatReturn SeatReturn { get; set; } = null!;

    private void WatchTheConnection()
    {
        Listen(ConnectionLost, OnConnectionLost, Until.Destroyed);
        Listen(ConnectionRegained, HideConnectionLostPrompt, Until.Destroyed);
        Listen(View.ConnectionFailedButton.OnClick, () => MatchExit.KeepSeat(), Until.Destroyed);
    }

    private void OnConnectionLost()
    {
        // Leaving the match closes the connection too.
        if (hasLeftGame)
            return;
        ShowConnectionLostPrompt();
        if (MatchServices.Relay is not { InRoom: true } && !SeatReturn.IsUnderWay)
            SeatReturn.Begin(View.room.RoomName, seated: static () => PlayerAFKUI.promptShowing = true, refused: OnSeatRefused, isByItself: true);
    }

    private void ShowConnectionLostPrompt()
    {
        if (View.ConnectionFailedCanvas.SceneObject.ActiveSelf)
            return;
        // The menu offers the way back only to a match that others play too.
        if (StoredRoom.Name == "")
            View.ConnectionFailedText.Value = "You are back in the match as soon as the server answers. If you leave for the menu, it is over.";
        ShowNotice(View.ConnectionFailedCanvas);
        RejoinScreen.HidePrompt();
        RejoinScreen.HideFailed();
        RejoinScreen.HideMessage();
    }

    private void HideConnectionLostPrompt()
    {
        View.ConnectionFailedCanvas.SceneObject.SetActive(false);
        VirtualCursor.AllowInScene = false;
    }

    private void OnSeatRefused()
    {
        // The player may have taken the seat in a second window. Whoever closes that finds the way back in the menu.
        MatchExit.KeepSeat();
        RejoinScreen.ShowFailed();
    }
}
