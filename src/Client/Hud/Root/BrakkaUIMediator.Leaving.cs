using Thornmaw.Engine;

namespace Thornmaw.Client;

// Every way out of a match: the button, a kick, a lost connection and the end of a mission.
public sealed partial class BrakkaUIMediator
{
    private bool hasLeftGame => MatchExit.IsUnderWay;

    /// <summary>Leaves for good: the menu won't offer to rejoin.</summary>
    public void LeaveGame()
    {
        CloseSettings();
        MatchExit.GiveUpSeat();
    }

    /// <summary>Puts up a notice that waits for its button, and closes the settings, which would lie over it.</summary>
    internal static void ShowNotice(CanvasGroup notice)
    {
        Objects.Find<BrakkaUIMediator>()?.CloseSettings();
        notice.SceneObject.SetActive(true);
        VirtualCursor.AllowInScene = true;
    }

    private void RegisterWaysOut()
    {
        Listen(View.EndGameButton.OnClick, LeaveGame, Until.Destroyed);
        Listen(ForceLeaveGame, LeaveGame, Until.Destroyed);
        Listen(PlayerKickLeave, PlayerForceLeave, Until.Destroyed);
        Listen(CampaignFinished, CampaignFinish, Until.Destroyed);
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
}
