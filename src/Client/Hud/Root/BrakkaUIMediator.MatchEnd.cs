using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// The end of a match: the outro, the best players, the banner, and the entry in the player's history.
public sealed partial class BrakkaUIMediator
{
    private bool hasWon;
    private Team winningTeam;

    /// <summary>The row of a team's best player, the first one among equals; −1 for a team without rows.</summary>
    public int GetMVPIndex(Team team)
    {
        var rows = RowsOf(team);
        if (rows.Length == 0)
        {
            Log.Error($"[MVP BUG LOGGING] Team {team} of size 0 players? Returning index -1.");
            return -1;
        }
        var (index, row) = rows.Index().MaxBy(static entry => getRatio(entry.Item));
        Log.Information($"[MVP BUG LOGGING] Calculated MVP for {team} team to be index {index}. Highest score = {getRatio(row)}");
        return index;
    }

    private void SetWinningTeam(bool won, Team team) => (hasWon, winningTeam) = (won, team);

    private void BeginEnd()
    {
        // Copied before the outro: the server may have changed the rating long before it is over.
        (PlayerAccountData.previousELO, PlayerAccountData.previousTier) = (PlayerAccountData.ELO, PlayerAccountData.Tier);
        PlayerAccountData.previousMaxTier = PlayerAccountData.MaxTier;
        StoredRoom.Forget();
        StartRoutine(EndGameRoutine());
    }

    private IEnumerator EndGameRoutine()
    {
        var losingTeam = winningTeam.Opponent();
        View.SaveReplayButton.SceneObject.SetActive(LockstepGame.RecordReplaysEnabled);
        RejoinScreen.HideMessage();
        CloseSettings();
        if (View.map.IsMapOpen)
            View.map.CloseMinimap();
        View.picker?.SignalCloseHost();
        View.DeadUI.Alpha = 0;
        View.scoreboardManager.RedrawScoreboard();
        View.scoreboardManager.ForceOff();
        // From above, a watcher wouldn't see the nexus fall. Without the tools, no press leads back there.
        if (View.TopDownCancelCamButton.SceneObject.ActiveSelf)
            TopDownActivated(false);
        SetAllActive(View.SpectatorObjects, false);
        CutsceneController.StartOutro.Invoke(losingTeam);
        View.scoreboardManager.SetMVPsAndWinner(winningTeam, GetMVPIndex(winningTeam), GetMVPIndex(losingTeam));

        yield return Wait.Seconds(LockstepGame.Frame!.Rules.SetupDelays.GameOutroDuration.AsFloat);
        // From here on gamepads move the cursor, not the hero.
        VirtualCursor.AllowInScene = true;
        if (LockstepGame.WatchingMatch)
            View.VictoryWord.Value = $"{winningTeam} wins";
        (hasWon || LockstepGame.WatchingMatch ? View.Victory : View.Defeat).SceneObject.SetActive(true);
        if (View.room.IsCounted)
            GameOver();
    }

    private void GameOver()
    {
        var upload = new MatchHistoryUpload(
            [.. RowsOf(Team.Red).Select(ParsePlayerStatsToCloudObject)],
            [.. RowsOf(Team.Blue).Select(ParsePlayerStatsToCloudObject)],
            (int)winningTeam,
            View.room.HasChosenSkin ? ViewHelper.localPlayerView.OrNothing()?.SkinDataAsset?.Guid ?? "" : "",
            View.room.RoomName,
            Math.Min(GameDataManager.MaxObjectiveTier, View.room.Tier));
        // The menu counts the matches played and lists them, so it needs what the script has written.
        PromiseCloudScript.RunScript("AddUserMatchHistory", upload)
            .Then(() => PlayerAccountData.RefreshUserData())
            .Done(rejected: static error => Log.Warning($"The match was not added to the history: {error.Message}"));
        if (MatchServices.Relay is not { IsConnected: true })
            return;
        var body = DescribeMatch();
        (body["Tier"], body["GameId"]) = (PlayerAccountData.previousTier, MatchMakingService.GameId);
        WritePlayerEventToPlaystream("GameEndedEvent", body);
    }

    /// <summary>
    /// Called when a replay is saved. Players open it from the match's row in their history, so the row is kept when newer
    /// matches would push it out.
    /// </summary>
    private void KeepInHistory()
    {
        if (View.room.IsCounted)
            PromiseCloudScript.KeepUserMatchHistory(View.room.RoomName)
                .Done(rejected: static error => Log.Warning($"The match leaves the history like any other: {error.Message}"));
    }

    private unsafe MatchHistoryUpload.Row ParsePlayerStatsToCloudObject(ScoreboardPlayer row) => new(PlayerMatchStats.GetPlayerStats(row.Hero, View.room));

    private ScoreboardPlayer[] RowsOf(Team team) => team == Team.Red ? View.scoreboardManager.RedTeamPlayers : View.scoreboardManager.BlueTeamPlayers;

    private static unsafe int getRatio(ScoreboardPlayer row) => row.Hero == null ? int.MinValue : PlayerMatchStats.MVPScoreOf(row.Hero);
}
