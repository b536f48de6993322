using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <inheritdoc cref="IRewardItemService"/>
public sealed class RewardItemProxyService([Inject(ChestCameraContext.IconMapName)] RewardIconDictionary icons, PlayerAccountData account)
    : IRewardItemService
{
    public bool TryGrantReward(string rewardId, RewardType rewardType, int rewardAmount, out ChestRewardItemData rewardData)
    {
        if (!icons.TryGetValue(rewardId, out rewardData))
        {
            Log.Warning($"ChestIconMap does not have an icon for RewardID: {rewardId}");
            return false;
        }

        // A currency is shown by its icon and amount, an item by its name.
        if (rewardType == RewardType.Currency)
        {
            account.SetPendingUserCurrency(rewardId, account.PendingVirtualCurrencyDelta.GetValueOrDefault(rewardId) + rewardAmount);
            (rewardData.displayName, rewardData.amount) = (null, rewardAmount);
        }
        else
        {
            rewardData.amount = 0;
        }
        return true;
    }
}
