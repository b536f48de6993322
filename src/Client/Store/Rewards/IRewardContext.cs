using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One chest, or one reward of the season, as the rewards screen leads the player through it.</summary>
internal interface IActionableReward
{
    /// <summary>How many rewards it counts for.</summary>
    int Count { get; }

    void OnShown(IRewardContext context);

    void OnHidden(IRewardContext context);

    /// <summary>The first step is taken when the entry is shown, each further one at a press. It ends when the player has seen everything.</summary>
    IEnumerable ActionPerClick(IRewardContext context);
}

/// <summary>The rewards screen as its entries use it.</summary>
internal interface IRewardContext
{
    Text ScreenTitle { get; }

    /// <summary>The index of the last reward that was revealed, from -1.</summary>
    int RewardIndex { get; set; }

    /// <summary>All rewards of this showing, also those still to come.</summary>
    int RewardCount { get; }

    IActionableReward? CurrentActionable { get; }

    /// <summary>Cards are still on their way to their places.</summary>
    bool IsDrawing { get; }

    /// <summary>Clears the stage for a chest, or, without one, for a reward that has the screen to itself.</summary>
    void SetStage(ChestRarity? chest);

    /// <summary>Tells how many rewards of the same chest are about to be drawn.</summary>
    void AmountRewards(int amount);

    void DrawRewardGroup(ChestRewardItemData itemData);

    /// <summary>Puts every card into its place at once.</summary>
    void FinishDrawing();

    /// <summary>Lets the reward that has the screen to itself fly into the strip of those already seen.</summary>
    void AddIconToHistory();

    void ClearRewardHistory();

    /// <summary>Takes the next step, as a press does. False when everything has been seen.</summary>
    bool NextActionable();

    /// <summary>Replaces the animation that is running.</summary>
    void StartAnimationCoroutine(IEnumerator routine);

    void StopAnimationCoroutine();
}
