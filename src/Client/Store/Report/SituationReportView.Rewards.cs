using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

// The chest: it opens, and each reward rises from it and lands in the row below.
public sealed partial class SituationReportView
{
    public ChestRarity winChestType = ChestRarity.Blue;
    public ChestRarity lossChestType = ChestRarity.Green;

    /// <summary>Seconds before each reward rises.</summary>
    public float flyToDelay = 1.5f;

    public float flyToDuration = 0.5f;

    /// <summary>Seconds that a counted reward stays above the chest.</summary>
    public float rewardHoldDuration = 0.7f;

    public Curve flyCurve = Curve.Parse("0 0, 1 1");

    /// <summary>The chest's picture and the row of rewards.</summary>
    public SceneObject[] rewardObjects = [];

    /// <summary>Takes the place of the rewards when the server has sent none.</summary>
    public SceneObject noRewardsNotice = null!;

    /// <summary>Takes the place of the rewards while there is no connection to the server.</summary>
    public SceneObject lineCutNotice = null!;

    /// <summary>Takes the place of the rewards while the server can't store the match.</summary>
    public SceneObject serverStuckNotice = null!;

    public Transform RewardFlyFromPosition = null!;
    public Transform RewardFlyToPosition = null!;
    public ChestRewardElement FlyingRewardElement = null!;
    public InterpelatedTextCounter bountyCounter = null!;
    public ChestRewardElement[] RewardHistoryElements = [];
    public AudioSource? audioReward;
    public AudioClip? clipReward;
    public Button WatchAdButton = null!;
    public WatchAdEndGame watchAd = null!;

    private readonly List<ChestRewardItemData> rewardsCache = [];
    private bool rewards_Ready;

    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public IChestAnimator ChestAnimator { get; set; } = null!;
    [Inject] public IRewardItemService RewardItemService { get; set; } = null!;
    [Inject] public AfterSituationReport afterSituation { get; set; } = null!;

    /// <summary>Wired to the button that doubles the rewards.</summary>
    public void OnWatchAdClick() => watchAd.InitWatchAd(this, m_matchStats!);

    private void GetMatchRewards(MatchStats stats) => Ask(() => PromiseCloudScript.ParseEndGameStatsAndRewardSingle(stats)).Done(response =>
    {
        rewards_Ready = true;
        if (response?.Rewards is not { } rewards)
        {
            Log.Error(response is null ? "no Rewards" : "The back-end granted no rewards.");
            return;
        }
        foreach (var reward in rewards)
        {
            if (RewardItemService.TryGrantReward(reward.Id, reward.Type, reward.Value, out var item))
                rewardsCache.Add(item);
        }
        afterSituation.SetNewData(new([.. rewardsCache]));
        PlayerAccountData.RefreshUserInventoryAndCurrency();
    }, error =>
    {
        rewards_Ready = true;
        Log.Error(error.Message);
        Chests.TellFailure(error);
    });

    private void ShowChest(bool hasWon)
    {
        foreach (var shown in rewardObjects)
            shown.SetActive(true);
        ChestAnimator.ShowChest(hasWon ? winChestType : lossChestType);
        ChestAnimator.OpenChest(open: false, animate: false);
    }

    private IEnumerator AnimateRewards()
    {
        if (rewardsCache.Count == 0)
        {
            ChestAnimator.HideChest();
            noRewardsNotice.SetActive(true);
            yield break;
        }
        yield return ChestAnimator.OpenChest(open: true, animate: true);
        foreach (var (index, item) in rewardsCache.Index())
        {
            yield return Wait.Seconds(flyToDelay);
            yield return Raise(item);
            if (RewardHistoryElements.ElementAtOrDefault(index) is { } slot)
            {
                // A currency is shown without its name, because players know its picture.
                slot.LoadToUI(item.amount > 0 ? item with { displayName = "" } : item);
                slot.SceneObject.SetActive(true);
            }
            yield return Wait.Seconds(rewardHoldDuration);
            FlyingRewardElement.Alpha = 0;
        }
        WatchAdButton.SceneObject.SetActive(true);
    }

    private IEnumerator Raise(ChestRewardItemData item)
    {
        FlyingRewardElement.LoadToUI(item);
        bountyCounter.SceneObject.SetActive(item.amount > 0);
        bountyCounter.SetCurrentValue(0);
        bountyCounter.SetTargetValue(item.amount);
        if (clipReward != null)
            audioReward?.PlayOneShot(clipReward);
        return Over(flyToDuration, part =>
        {
            FlyingRewardElement.Transform.Position = Vector3.Lerp(RewardFlyFromPosition.Position, RewardFlyToPosition.Position, flyCurve.Evaluate(part));
            FlyingRewardElement.Alpha = fadeCurve.Evaluate(part);
        });
    }
}
