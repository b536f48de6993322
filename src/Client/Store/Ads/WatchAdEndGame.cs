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
    [Inject] public ChestRequests Chests { get; set; } = null!;

    public void InitWatchAd(SituationReportView situationReport, MatchStats matchStats)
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
            if (result.Pays())
            {
                situationReport.Ask(RewardWatchAd).Done(OnRewarded, OnRefused);
                return;
            }
            Record(result == ShowResult.Skipped ? "player_ad_closed" : "player_ad_failed");
            StateButton(activeButton: true, activeWaitForCallBack: false);
        });

        // Tells the server that the video was watched. Sent before every request, as the previous one may have been lost.
        Promise<EndChestRewardResponse?> RewardWatchAd()
        {
            Record("player_ad_rewarded");
            return PromiseCloudScript.ParseEndGameStatsAndRewardSingle(matchStats);
        }

        void Record(string name) =>
            TelemetryService.Instance?.WritePlayerEvent(name, new Dictionary<string, object?> { ["GameId"] = situationReport.MatchMakingService.GameId });
    }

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
        Chests.TellFailure(error);
    }

    // The player may have left the report before the answer came.
    private void StateButton(bool activeButton, bool activeWaitForCallBack)
    {
        watchAdButton.OrNothing()?.SetActive(activeButton);
        waitForCallBack.OrNothing()?.SetActive(activeWaitForCallBack);
    }
}
