using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

// The player's progress in the season, as the realtime database delivers it.
public sealed partial class PlayerAccountData
{
    private List<ChallengeProgress> _challengesProgress = [];

    public BrakkaAction OnPlayerChallengesChanged { get; } = new();
    public BrakkaAction OnPlayerBattleRewardsChanged { get; } = new();

    /// <summary>The player has made progress in one challenge.</summary>
    public BrakkaAction<ChallengeProgress> OnChallengeProgressChanged { get; } = new();

    public Promise PromiseChallengeProgress { get; } = new("Challenge progress");
    public Promise PromisePlayerBattlePassRewards { get; } = new("Granted pass rewards");

    public IReadOnlyList<ChallengeProgress> PlayerChallengesProgress => _challengesProgress;

    /// <summary>Rewards that have been granted and not yet shown.</summary>
    public IReadOnlyList<BattlePassReward> PlayerBattlePassRewards { get; private set; } = [];

    public void SetPlayerBattlePassRewards(IEnumerable<BattlePassReward> rewards)
    {
        PlayerBattlePassRewards = [.. rewards];
        if (PromisePlayerBattlePassRewards.IsPending)
            PromisePlayerBattlePassRewards.Resolve();
        OnPlayerBattleRewardsChanged.Invoke();
    }

    public void SetPlayerChallengesProgress(IEnumerable<ChallengeProgress>? progress)
    {
        _challengesProgress = [.. progress ?? []];
        if (PromiseChallengeProgress.IsPending)
            PromiseChallengeProgress.Resolve();
        OnPlayerChallengesChanged.Invoke();
    }

    public void SetPlayerChallengesProgress(int index, ChallengeProgress progress)
    {
        if (index < 0 || index >= _challengesProgress.Count)
        {
            Log.Exception(new ArgumentOutOfRangeException(null, "index for OnPlayerChallengeProgressChanged was out of bounds"));
            return;
        }
        _challengesProgress[index] = progress;
        OnChallengeProgressChanged.Invoke(progress);
        OnPlayerChallengesChanged.Invoke();
    }
}
