using System.Collections;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Holds what is to be revealed, and reveals it step by step. Its enumeration is the sequence of steps.</summary>
internal sealed class RewardContext(MainRewardsScreenView view, IChestAnimator chestAnimator) : IRewardContext, IEnumerable
{
    // While the rewards in one list are shown, new ones are collected in the other.
    private readonly List<IActionableReward>[] m_actionableRewardsCache = [[], []];
    private int bufferIndex;
    private IEnumerator? currentEnumerator;
    private Routine? _animation;
    private ChestRewardItemData lastReward;

    public Text ScreenTitle => view.screenTitleText;

    public int RewardIndex
    {
        get;
        set
        {
            field = value;
            ShowCount();
        }
    } = -1;

    public int RewardCount
    {
        get;
        private set
        {
            field = value;
            ShowCount();
        }
    }

    public IActionableReward? CurrentActionable { get; private set; }

    public bool IsDrawing => view.VirtualCurrencyUILoader.IsDealing;

    public bool IsEmpty => Array.TrueForAll(m_actionableRewardsCache, static list => list.Count == 0);

    public void AddReward(IActionableReward entry)
    {
        m_actionableRewardsCache[bufferIndex].Add(entry);
        RewardCount += entry.Count;
        if (CurrentActionable is null)
            view.Prompt("Continue");
    }

    public void ClearRewards()
    {
        CurrentActionable?.OnHidden(this);
        StopAnimationCoroutine();
        foreach (var list in m_actionableRewardsCache)
            list.Clear();
        (bufferIndex, currentEnumerator, CurrentActionable) = (0, null, null);
        (RewardIndex, RewardCount) = (-1, 0);
        chestAnimator.HideChest();
        view.VirtualCurrencyUILoader.ClearRewards();
        ClearRewardHistory();
    }

    public IEnumerator GetEnumerator()
    {
        while (!IsEmpty)
        {
            var entries = m_actionableRewardsCache[bufferIndex];
            bufferIndex = 1 - bufferIndex;
            foreach (var entry in entries)
            {
                CurrentActionable = entry;
                view.Prompt("Continue");
                entry.OnShown(this);
                foreach (var step in entry.ActionPerClick(this))
                    yield return step;
                entry.OnHidden(this);
            }
            entries.Clear();
        }
        CurrentActionable = null;
        view.Prompt("Close");
    }

    public bool NextActionable()
    {
        currentEnumerator ??= GetEnumerator();
        if (currentEnumerator.MoveNext())
            return true;
        currentEnumerator = null;
        return false;
    }

    public void SetStage(ChestRarity? chest)
    {
        view.seasonLoader.SceneObject.SetActive(chest is null);
        if (chest is { } rarity)
        {
            ClearRewardHistory();
            view.VirtualCurrencyUILoader.StepAside();
            chestAnimator.ShowChest(rarity);
            view.light.Color = chestAnimator.GetCurrentChestAnimator()?.GetComponent<ChestVFX>()?.light ?? Color.Clear;
        }
        else
        {
            chestAnimator.HideChest();
            view.VirtualCurrencyUILoader.ClearRewards();
            view.light.Color = Theme.Current.Color("Violet");
        }
    }

    public void AmountRewards(int amount) =>
        view.VirtualCurrencyUILoader.QuantityRewards = view.VirtualCurrencyUILoader.currentReward + amount;

    public void DrawRewardGroup(ChestRewardItemData itemData)
    {
        lastReward = itemData;
        var loader = view.seasonLoader.SceneObject.ActiveSelf ? view.seasonLoader : view.VirtualCurrencyUILoader;
        loader.LoadToUI(itemData.rewardID, itemData.amount, itemData.ownedName);
        loader.GetComponent<AudioSource>()?.Play();
    }

    public void FinishDrawing() => view.VirtualCurrencyUILoader.FinishDealing();

    public void AddIconToHistory() => view.history.Add(lastReward, view.rewardImage);

    public void ClearRewardHistory() => view.history.Clear();

    public void StartAnimationCoroutine(IEnumerator routine) => view.RestartCoroutine(routine, ref _animation);

    public void StopAnimationCoroutine() => view.TryStopCoroutine(ref _animation);

    private void ShowCount() => view.breadcrumbText.Value = RewardCount > 1 ? $"{RewardIndex + 1} of {RewardCount} Rewards" : "";
}
