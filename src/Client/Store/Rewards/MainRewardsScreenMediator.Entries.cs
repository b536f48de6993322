using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

public sealed partial class MainRewardsScreenMediator
{
    /// <summary>How far the reveal of a chest has come.</summary>
    private enum SlowRevealState
    {
        Opening = 0,
        Recording = 1,
        Completed = 2,
    }

    private abstract class AbstractActionableReward : IActionableReward
    {
        public abstract int Count { get; }

        public abstract void OnShown(IRewardContext context);

        public virtual void OnHidden(IRewardContext context)
        { }

        public abstract IEnumerable ActionPerClick(IRewardContext context);
    }

    /// <summary>A chest lands, opens, and deals a card for each thing in it. Then the next entry follows without a press.</summary>
    private abstract class OpenedChest(IChestAnimator chestAnimator, ChestRarity rarity, string title, bool canBeSkipped) : AbstractActionableReward
    {
        private const float PauseSeconds = 1.4f;

        /// <summary>How long the cards lie in the middle when another entry follows.</summary>
        private const float SecondsBeforeNext = 1.2f;

        private SlowRevealState slowRevealState;

        /// <summary>Whether the player has pressed since the present part of the reveal began.</summary>
        private bool userInput;

        public override int Count => Items.Count;

        protected abstract IReadOnlyList<ChestRewardItemData> Items { get; }

        private bool IsSkipped => userInput && canBeSkipped;

        public override void OnShown(IRewardContext context)
        {
            context.ScreenTitle.Value = title;
            context.SetStage(rarity);
        }

        public override void OnHidden(IRewardContext context) => context.StopAnimationCoroutine();

        public override IEnumerable ActionPerClick(IRewardContext context)
        {
            context.StartAnimationCoroutine(Reveal(context));
            yield return null;
            while (slowRevealState != SlowRevealState.Completed)
            {
                userInput = true;
                yield return null;
            }
        }

        private IEnumerator Reveal(IRewardContext context)
        {
            for (var landing = chestAnimator.LandChest(); landing.MoveNext() && !IsSkipped;)
                yield return null;

            userInput = false;
            var opening = chestAnimator.OpenChest(open: true, animate: true);
            while (opening.MoveNext() && !IsSkipped)
                yield return null;
            if (opening.MoveNext())
                chestAnimator.OpenChest(open: true, animate: false);
            yield return Wait.Seconds(PauseSeconds);

            slowRevealState = SlowRevealState.Recording;
            context.AmountRewards(Items.Count);
            foreach (var item in Items)
            {
                context.RewardIndex++;
                context.DrawRewardGroup(item);
            }

            // Presses during the pause must not skip the cards.
            userInput = false;
            while (context.IsDrawing && !userInput)
                yield return null;
            context.FinishDrawing();

            userInput = false;
            for (var end = Clock.Now + SecondsBeforeNext; context.RewardIndex + 1 < context.RewardCount && Clock.Now < end && !userInput;)
                yield return null;
            slowRevealState = SlowRevealState.Completed;
            context.NextActionable();
        }
    }

    private sealed class ChestReward(IEnumerable<ChestRewardItemData> rewards, IChestAnimator chestAnimator, ChestRarity rarity, string annotation)
        : OpenedChest(chestAnimator, rarity, annotation, canBeSkipped: true)
    {
        protected override IReadOnlyList<ChestRewardItemData> Items { get; } = [.. rewards];
    }

    /// <summary>The chest of a tier or mission. It is rare, so its reveal can't be skipped.</summary>
    private sealed class TierReward(MissionData mission, RewardIconDictionary icons, IChestAnimator chestAnimator, ChestRarity rarity)
        : OpenedChest(chestAnimator, rarity, mission.RewardAnnotation is { Length: > 0 } title ? title : "TIER PROGRESS REWARD", canBeSkipped: false)
    {
        protected override IReadOnlyList<ChestRewardItemData> Items { get; } =
            [.. mission.Rewards.Select(reward => icons.Describe(reward.Id, reward.Value, reward.InPlaceOf))];
    }

    private sealed class SeasonReward(BattlePassReward reward, RewardIconDictionary icons, string annotation) : AbstractActionableReward
    {
        public override int Count => 1;

        public override void OnShown(IRewardContext context)
        {
            context.ScreenTitle.Value = annotation;
            context.SetStage(chest: null);
        }

        public override IEnumerable ActionPerClick(IRewardContext context)
        {
            context.RewardIndex++;
            context.DrawRewardGroup(icons.Describe(reward.ItemID, reward.Quantity, reward.InPlaceOf));
            yield return null;
            context.AddIconToHistory();
        }
    }
}
