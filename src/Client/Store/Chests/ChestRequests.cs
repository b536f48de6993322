using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Asks the server for a chest and has the rewards screen reveal it. The chest's claim always ends.</summary>
public sealed class ChestRequests(
    RequestClaimsTrackerData claims, IRewardItemService items, SetRewardScreenVisibleSignal showScreen, OnRequestChestErrorSignal failed,
    MessageManager messages)
{
    /// <summary>Why a chest stays closed, in the player's words.</summary>
    private static string ReasonOf(Exception failure) => failure.Code() == ServiceError.ConnectionLost
        ? "There is no connection to the server. Nothing has been spent: try again when it is back."
        : failure.PlayerMessage();

    /// <summary>Tells the player why a chest that they have pressed stays closed.</summary>
    public void TellFailure(Exception failure) => messages.ShowError("The chest stays closed", ReasonOf(failure));

    /// <summary>Resolves with the chest's contents, or with null when the answer had none; a refused request rejects.</summary>
    /// <param name="missingMessage">Why the claim fails when the answer has no contents.</param>
    public Promise<List<ChestReward>?> Open(ChestRarity rarity, string title, Func<Promise<List<ChestReward>?>> request, string missingMessage = "")
    {
        var claim = claims.ClaimChest(rarity, title);
        showScreen.Dispatch(true);
        var answer = PromiseHelper.Resolved.Then(request).Then(rewards =>
        {
            if (rewards is null)
                Fail(claim, missingMessage);
            else
                claim.Fulfil([.. Grant(rewards)]);
            return rewards;
        });
        answer.Catch(error => Fail(claim, error.Message)).Done();
        return answer;
    }

    private IEnumerable<ChestRewardItemData> Grant(List<ChestReward> rewards) => rewards.Select(reward =>
        items.TryGrantReward(reward.Id, reward.Type, reward.Value, out var item) ? item : new() { rewardID = reward.Id, amount = reward.Value });

    private void Fail(RewardChestClaim claim, string message)
    {
        claim.Fail(message);
        Log.Warning($"The chest '{claim.Annotation}' was not granted. {message}");
        failed.Dispatch();
    }
}
