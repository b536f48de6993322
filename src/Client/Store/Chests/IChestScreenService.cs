using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Shows rewards at once, as a row that flies out of a chest; for what needs less ceremony than the rewards screen.</summary>
public interface IChestScreenService
{
    void DisplayRewards(List<ChestReward>? rewards);

    void DisplayRewards(IEnumerable<ChestRewardItemData>? rewards);
}

/// <summary>Knows the overlay that <see cref="IChestScreenService"/> shows rewards on.</summary>
public interface IChestScreenHoster
{
    ChestRewardMediator? ChestRewardMediator { get; set; }
}
