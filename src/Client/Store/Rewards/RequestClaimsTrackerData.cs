namespace Thornmaw.Client;

/// <summary>The claims that wait for the rewards screen; there is one for the whole run.</summary>
public sealed class RequestClaimsTrackerData
{
    public Queue<RewardChestClaim> RewardChestClaims { get; } = new();

    /// <summary>Revealed before the chests, also before those that were queued earlier.</summary>
    public Queue<MissionRewardClaim> MissionRewardClaims { get; } = new();

    public bool IsEmpty => RewardChestClaims.Count == 0 && MissionRewardClaims.Count == 0;

    /// <summary>Queues a pending claim; the caller then opens the rewards screen and ends the claim.</summary>
    public RewardChestClaim ClaimChest(ChestRarity rarity, string? annotation)
    {
        var claim = new RewardChestClaim { Rarity = rarity, Annotation = annotation };
        RewardChestClaims.Enqueue(claim);
        return claim;
    }
}
