using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

public sealed partial class MainRewardsScreenMediator
{
    /// <summary>One chest, or one reward of the season, in the sequence of the screen.</summary>
    private interface IActionableReward
    {
        /// <summary>How many rewards it counts for.</summary>
        int Count { get; }

        /// <summary>How long it stays when another entry follows.</summary>
        float SecondsBeforeNext { get; }

        /// <summary>Is stepped once a frame, and ends when the player has seen everything.</summary>
        IEnumerator Reveal(RewardContext context);
    }

    /// <summary>A chest lands, opens, and deals a card for each thing in it.</summary>
    private abstract class OpenedChest(ChestRarity rarity, string title, bool canBeSkipped) : IActionableReward
    {
        private const float PauseSeconds = 1.4f;

        public int Count => Items.Count;

        public float SecondsBeforeNext => 1.2f;

        protected abstract IReadOnlyList<ChestRewardItemData> Items { get; }

        public IEnumerator Reveal(RewardContext context)
        {
            context.BeginChest(title, rarity);
            for (var landing = context.Chest.LandChest(); landing.MoveNext() && !IsSkipped();)
                yield return null;

            var opening = context.Chest.OpenChest(open: true, animate: true);
            while (opening.MoveNext() && !IsSkipped())
                yield return null;
            if (opening.MoveNext())
                context.Chest.OpenChest(open: true, animate: false);

            for (var end = Clock.Now + PauseSeconds; Clock.Now < end;)
                yield return null;

            // Whoever has been pressing through the pause still gets to see the cards.
            context.TakePress();
            var cards = context.DealCards(Items);
            while (cards.IsDealing && !context.TakePress())
                yield return null;
            cards.FinishDealing();

            bool IsSkipped() => context.TakePress() && canBeSkipped;
        }
    }

    private sealed class ChestReward(RewardChestClaim claim)
        : OpenedChest(claim.Rarity, string.IsNullOrEmpty(claim.Annotation) ? "CHEST REWARDS" : claim.Annotation, canBeSkipped: true)
    {
        protected override IReadOnlyList<ChestRewardItemData> Items { get; } = [.. claim.Data ?? []];
    }

    /// <summary>The chest of a tier or mission is rare enough to be watched whole.</summary>
    private sealed class TierReward(MissionRewardClaim claim, RewardIconDictionary icons)
        : OpenedChest(claim.Rarity, claim.Data?.RewardAnnotation is { Length: > 0 } title ? title : "TIER PROGRESS REWARD", canBeSkipped: false)
    {
        protected override IReadOnlyList<ChestRewardItemData> Items { get; } =
            [.. claim.Data?.Rewards.Select(reward => icons.Describe(reward.Id, reward.Value, reward.InPlaceOf)) ?? []];
    }

    private sealed class SeasonReward(BattlePassReward reward) : IActionableReward
    {
        public int Count => 1;

        public float SecondsBeforeNext => 0;

        public IEnumerator Reveal(RewardContext context)
        {
            context.ShowSeasonReward("SEASON REWARDS", reward);
            while (!context.TakePress())
                yield return null;
            context.AddIconToHistory(reward.ItemID, reward.Quantity);
        }
    }
}
