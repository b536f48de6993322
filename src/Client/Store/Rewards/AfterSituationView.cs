using System.Collections;
using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>A reward that the after-match panel shows, and where its icons fly.</summary>
[Storable]
public struct OrderReward
{
    public string id;

    /// <summary>The tag of the counter. That is in another window, to which this one's file can't refer.</summary>
    public string target;

    /// <summary>How much of the amount one flying icon stands for.</summary>
    public int itemsDived;
}

/// <summary>Plays the rewards of the last match once, when the player is back in the menu.</summary>
public sealed class AfterSituationView : WindowView
{
    private const float SecondsBeforeItems = 1;
    private const float SecondsWithItems = 5;
    private const float SecondsToLeave = 0.3f;

    public RectTransform contentItems = null!;
    public SceneObject battleRewards = null!;
    public List<OrderReward> orderIcon = [];
    public RewardItemMenu rewardPrefab = null!;

    [Inject] public PlayerAccountData playerAccountData { get; set; } = null!;
    [Inject] public AfterSituationReport AfterSituation { get; set; } = null!;

    /// <summary>A popup, such as a promotion, or the reveal of a chest lies over the panel.</summary>
    internal static bool IsCovered => MessageManager.IsAnyOpen || MainRewardsScreenMediator.Instance?.ScreenIsVisible == true;

    private static bool IsHomeShown => Objects.Find<MainLobbyView>()?.LobbyScreen.ActiveInHierarchy == true;

    protected override void OnInjected()
    {
        if (AfterSituation.HaveData)
            StartRoutine(Play());
    }

    private IEnumerator Play()
    {
        // Waits for the header, which shows when the account has been read again, and for chests, whose reveal covers everything.
        yield return Wait.Until(() => orderIcon.Exists(static entry => Counter(entry) is not null) && MainRewardsScreenMediator.Instance?.IsBusy != true);
        var (rewards, isDoubled) = AfterSituation.GetAfterSituationData();

        // After an account's first match the menu belongs to the tutorial.
        if (playerAccountData.MatchHistory is not { Count: > 1 })
            yield break;
        Log.Information("<color=blue>HAVE DATA IN SITUATION REPORT</color>");
        Content!.SetActive(true);
        yield return AtHomeFor(SecondsBeforeItems);
        if (rewards is not null)
        {
            ShowItems(rewards, isDoubled);
            yield return AtHomeFor(SecondsWithItems);
        }
        Content.GetComponent<ClipPlayer>()?.Play("Vanish");
        yield return Wait.Seconds(SecondsToLeave);
        Content.SetActive(false);
    }

    /// <summary>
    /// Waits while home shows. It ends early when the player opens a page, which the panel would cover. Time in which the panel can't
    /// be seen doesn't count.
    /// </summary>
    private static Wait AtHomeFor(float seconds) =>
        Wait.Until(() => (seconds -= IsCovered ? 0 : Clock.FrameTime) <= 0 || !IsHomeShown);

    private void ShowItems(List<ChestRewardItemData> rewards, bool isDoubled)
    {
        battleRewards.SetActive(true);
        var shown = 0;
        foreach (var entry in orderIcon)
        {
            var index = rewards.FindIndex(reward => reward.rewardID == entry.id);
            if (index < 0)
                continue;
            var item = rewardPrefab.Instantiate(contentItems);
            item.SceneObject.SetActive(true);
            item.InitReward(rewards[index], Counter(entry) ?? item.Transform, entry.itemsDived, Transform, ++shown, isDoubled);
        }
    }

    private static Transform? Counter(OrderReward entry) => Objects.WithTag(entry.target).FirstOrDefault()?.Transform;
}
