using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The video on a match's report: watched to its end, it has the match's rewards paid a second time.</summary>
public sealed class WatchAdEndGame : View
{
    public SceneObject watchAdButton = null!;

    /// <summary>Shown in the button's place until the server has answered.</summary>
    public SceneObject waitForCallBack = null!;

    /// <summary>The report's row of rewards, in which the bonus is added.</summary>
    public ChestRewardElement[] rewardElements = [];

    [Inject] public IRewardedVideo Video { get; set; } = null!;
    [Inject] public IRewardItemService RewardItemService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public AfterSituationReport AfterSituation { get; set; } = null!;
    [Inject] public MessageManager Messages { get; set; } = null!;

    /// <param name="gameId">The match's id, for the event log.</param>
    public void InitWatchAd(MatchStats matchStats, string? gameId)
    {
        if (!Video.IsReady)
        {
            Log.Warning("Reward Video is not ready!");
            return;
        }
        StateButton(activeButton: false, activeWaitForCallBack: true);
        Record("player_ad_started");
        Video.Show().CatchAndDone(result =>
        {
            Record(result switch { ShowResult.Finished => "player_ad_rewarded", ShowResult.Skipped => "player_ad_closed", _ => "player_ad_failed" });
            if (result.Pays())
                RewardWatchAd(matchStats);
            else
                StateButton(activeButton: true, activeWaitForCallBack: false);
        });

        void Record(string name) => TelemetryService.Instance?.WritePlayerEvent(name, new Dictionary<string, object?> { ["GameId"] = gameId });
    }

    private void RewardWatchAd(MatchStats matchStats) => PromiseCloudScript.ParseEndGameStatsAndRewardSingle(matchStats).Done(OnRewarded, OnRefused);

    private void OnRewarded(EndChestRewardResponse? reply)
    {
        StateButton(activeButton: false, activeWaitForCallBack: false);
        if (reply?.Rewards is not { } rewards)
        {
            Log.Error(reply is null ? "Error in result when On Watch Ad " : "Error in Rerwards when On Watch Ad ");
            return;
        }
        AfterSituation.Multiply(true);
        foreach (var reward in rewards)
        {
            if (!RewardItemService.TryGrantReward(reward.Id, reward.Type, reward.Value, out var bonus))
                continue;
            var element = Array.Find(rewardElements, candidate => candidate.IsAlive() && candidate.RewardData.rewardID == bonus.rewardID);
            element?.SceneObject.SetActive(true);
            element?.AddBonusWatchID(bonus.amount);
        }
        PlayerAccountData.RefreshUserInventoryAndCurrency().CatchAndDone();
    }

    private void OnRefused(Exception error)
    {
        Log.Warning(error.Message);
        StateButton(activeButton: true, activeWaitForCallBack: false);
        Messages.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = $"Connection Error {(error as BackendErrorException)?.backendError.Code}",
            Body = $"An internal error has occurred: {error.PlayerMessage()}",
        });
    }

    // The player may have left the report before the answer came.
    private void StateButton(bool activeButton, bool activeWaitForCallBack)
    {
        watchAdButton.OrNothing()?.SetActive(activeButton);
        waitForCallBack.OrNothing()?.SetActive(activeWaitForCallBack);
    }
}
