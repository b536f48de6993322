using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Turns what the server has granted into something to show.</summary>
public interface IRewardItemService
{
    /// <summary>A currency also raises the shown balance at once. False for what cannot be shown: the caller leaves it out.</summary>
    bool TryGrantReward(string rewardId, RewardType rewardType, int rewardAmount, out ChestRewardItemData rewardData);
}
