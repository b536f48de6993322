using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The only way from a match, or from its loading, back to the menu.</summary>
public sealed class MatchExit
{
    private Promise? leavingGame;

    [Inject] public SeatReturn SeatReturn { get; set; } = null!;
    [Inject] public RelayUtils RelayUtils { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    /// <summary>True from the first request to leave until the menu is open.</summary>
    public bool IsUnderWay => leavingGame is { IsPending: true };

    /// <summary>Leaves for good: for players who have chosen to leave, and for matches that are over.</summary>
    /// <returns>Resolves when the menu is there.</returns>
    public Promise GiveUpSeat()
    {
        StoredRoom.Forget();
        return Leave(keepsSeat: false);
    }

    /// <summary>Leaves for any other reason; the menu then offers to rejoin the match.</summary>
    /// <returns>Resolves when the menu is there.</returns>
    public Promise KeepSeat() => Leave(keepsSeat: true);

    private Promise Leave(bool keepsSeat)
    {
        if (IsUnderWay)
            return leavingGame!;
        leavingGame = new("Way from the match to the menu");
        LoadingScreen.Show(null);
        LoadingScreen.SetTipText("Returning to Main Menu...");
        SeatReturn.Cancel();
        RelayUtils.Reset();
        MatchServices.Relay?.Disconnect(keepsSeat);
        LockstepRunner.Current.OrNothing()?.Shutdown();
        OpenMenu(leavingGame);
        return leavingGame;
    }

    private void OpenMenu(Promise left) => LobbyScene.Return().Done(_ =>
    {
        LoadingScreen.Hide();
        left.Resolve();
    }, error =>
    {
        Log.Exception(error);
        LoadingScreen.Hide();
        MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "The menu did not open",
            Body = "Close this message to try again.",
            CloseCallback = () => OpenMenu(left),
        });
    });
}
