using Thornmaw.Engine;

namespace Thornmaw.Client;

// Every way out of a match: the button, a kick, a lost connection and the end of a mission.
public sealed partial class BrakkaUIMediator
{
    private bool hasLeftGame;

    /// <summary>Leaves for good: the menu won't offer to rejoin.</summary>
    public void LeaveGame()
    {
        StoredRoom.Forget();
        Leave();
    }

    /// <summary>Puts up a notice that waits for its button.</summary>
    internal static void ShowNotice(CanvasGroup notice)
    {
        notice.SceneObject.SetActive(true);
        VirtualCursor.AllowInScene = true;
    }

    private void RegisterWaysOut()
    {
        Listen(View.EndGameButton.OnClick, LeaveGame, Until.Destroyed);
        Listen(ForceLeaveGame, LeaveGame, Until.Destroyed);
        Listen(PlayerKickLeave, PlayerForceLeave, Until.Destroyed);
        Listen(ConnectionLost, ShowConnectionLostPrompt, Until.Destroyed);
        // The seat waits for a while, so this way out keeps the room in mind.
        Listen(View.ConnectionFailedButton.OnClick, Leave, Until.Destroyed);
        Listen(CampaignFinished, CampaignFinish, Until.Destroyed);
    }

    private void ShowConnectionLostPrompt()
    {
        // Leaving cuts the line too.
        if (hasLeftGame || View.ConnectionFailedCanvas.SceneObject.ActiveSelf)
            return;
        CloseSettings();
        ShowNotice(View.ConnectionFailedCanvas);
        RejoinScreen.HidePrompt();
        RejoinScreen.HideFailed();
        RejoinScreen.HideMessage();
    }

    private void PlayerForceLeave()
    {
        if (!LockstepGame.IsReplay && !hasLeftGame)
            WritePlayerEventToPlaystream("kicked", new() { ["gameTime"] = GameSeconds });
        LeaveGame();
    }

    private void CampaignFinish()
    {
        if (LockstepGame.RuntimeConfig?.CampaignData.Instance is not { } campaign)
            return;
        var progress = PlayerAccountData.GetMissionProgress(campaign.Name);
        progress.EpisodesCompleted = 1;
        PlayerAccountData.UpdateMissionProgress(campaign.Name, progress)
            .Done(() => Log.Information("CampaignFinished"), _ => Log.Warning("Unable to send campaign finished data"));
    }

    private void Leave()
    {
        if (hasLeftGame)
            return;
        hasLeftGame = true;
        CloseSettings();
        RelayUtils.Reset();
        MatchServices.Relay?.Disconnect();
        LockstepRunner.Current.OrNothing()?.Shutdown();
        ReturnToMenu(LoadingScreen, MessageManager);
    }

    /// <summary>Static, because the HUD is gone by the time the menu answers.</summary>
    private static void ReturnToMenu(ILoadingScreen cover, MessageManager messages) => LobbyScene.Return().Done(_ => cover.Hide(), error =>
    {
        Log.Exception(error);
        cover.Hide();
        messages.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "The menu did not open",
            Body = "Close this message to try again.",
            CloseCallback = () => ReturnToMenu(cover, messages),
        });
    });
}
