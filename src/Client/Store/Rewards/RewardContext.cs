using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The rewards screen as its entries use it: title, count, chest, cards, and the player's presses.</summary>
internal sealed class RewardContext(MainRewardsScreenView view, IChestAnimator chest)
{
    private int _revealedCount;

    public IChestAnimator Chest => chest;

    public bool WasPressed { private get; set; }

    /// <summary>All rewards of this showing, also those still to come.</summary>
    public int RewardCount
    {
        get;
        set
        {
            field = value;
            ShowCount();
        }
    }

    /// <summary>True once for each press.</summary>
    public bool TakePress()
    {
        var pressed = WasPressed;
        WasPressed = false;
        return pressed;
    }

    /// <summary>Ends after that time, or at the next press.</summary>
    public IEnumerator WaitOrSkip(float seconds)
    {
        for (var end = Clock.Now + seconds; Clock.Now < end && !TakePress();)
            yield return null;
    }

    public void BeginChest(string title, ChestRarity rarity)
    {
        view.screenTitleText.Value = title;
        view.history.Clear();
        view.seasonLoader.SceneObject.SetActive(false);
        view.VirtualCurrencyUILoader.StepAside();
        chest.ShowChest(rarity);
        view.light.Color = chest.GetCurrentChestAnimator()?.GetComponent<ChestVFX>()?.light ?? Color.Clear;
    }

    public VirtualCurrencyUILoader DealCards(IReadOnlyList<ChestRewardItemData> items)
    {
        var cards = view.VirtualCurrencyUILoader;
        cards.Deal(items);
        view.PopUpRewardImage();
        Count(items.Count);
        return cards;
    }

    public void ShowSeasonReward(string title, BattlePassReward reward)
    {
        view.screenTitleText.Value = title;
        chest.HideChest();
        view.VirtualCurrencyUILoader.ClearRewards();
        view.light.Color = Theme.Current.Color("Violet");
        view.ResetRewardImage();
        view.seasonLoader.SceneObject.SetActive(true);
        view.seasonLoader.LoadToUI(reward.ItemID, reward.Quantity, reward.InPlaceOf);
        view.seasonLoader.GetComponent<AudioSource>()?.Play();
        Count(1);
    }

    public void AddIconToHistory(string rewardId, int amount) => view.history.Add(view.seasonLoader.ChestIconMap.Describe(rewardId, amount), view.rewardImage);

    public void Clear()
    {
        chest.HideChest();
        view.VirtualCurrencyUILoader.ClearRewards();
        view.history.Clear();
        (WasPressed, _revealedCount, RewardCount) = (false, 0, 0);
    }

    private void Count(int revealed)
    {
        _revealedCount += revealed;
        ShowCount();
    }

    private void ShowCount() => view.breadcrumbText.Value = RewardCount > 1 ? $"{_revealedCount} of {RewardCount} Rewards" : "";
}
