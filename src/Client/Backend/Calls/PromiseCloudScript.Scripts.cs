using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The server's scripts, each with its parameter and its result.
public static partial class PromiseCloudScript
{
    /// <summary>Gives a new account its initial data, and an older one whatever the game has added since.</summary>
    public static Promise OnLogin_InitAccountDefaults() =>
        Promise.All(RunScript("OnLogin_InitPlayerStatistics"), RunScript("OnLogin_InitPlayerData"), RunScript("OnLogin_InitPlayerInventory"));

    public static Promise<List<PlayerProfile>?> GetPlayerProfiles(IEnumerable<string> backendIds, ProfileConstraints? constraints = null) =>
        RunScript<List<PlayerProfile>>(
            "GetPlayerProfiles", new ProfilesRequest { BackendIds = [.. backendIds], ProfileConstraints = constraints ?? defaultFriendProfileConstraints });

    public static Promise<FetchUserInfoResult?> GetUserInfo(string backendId) =>
        RunScript<FetchUserInfoResult>("FetchUserInfoRequest", new UserInfoRequest { UserBackendId = backendId });

    public static Promise<ModTable?> GetModsUpgradeTable() => RunScript<ModTable>("GetModsUpgradeTable");

    public static Promise<UpgradeModResponse?> PurchaseModUpgrade(UpgradeModRequest? request)
    {
        var missing = request switch
        {
            null => "UpgradeModRequest",
            { Keys: null } => "UpgradeModRequest.Keys",
            { Values: null } => "UpgradeModRequest.Values",
            _ => null,
        };
        return missing is null
            ? RunScript<UpgradeModResponse>("PurchaseModUpgrade", request, once: true)
            : Promise<UpgradeModResponse?>.Rejected(new ArgumentNullException(null, $"{missing} was null"));
    }

    /// <param name="parameters">The members of a <see cref="BattleChestRequest"/>; null opens a chest for tokens.</param>
    public static Promise<BattleChesetRewardResponse?> RequestBattleChest(Dictionary<string, object?>? parameters = null) =>
        RunScript<BattleChesetRewardResponse>("RequestBattleChest", parameters, once: true);

    public static Promise<BattleChesetRewardResponse?> RequestMissionChest(string guid) =>
        RunScript<BattleChesetRewardResponse>("RequestMissionChest", new MissionChestRequest { GUID = guid }, once: true);

    public static Promise<WatchAdsResponse?> RequestWatchAdReward() => RunScript<WatchAdsResponse>("RequestWatchAdReward", once: true);

    public static Promise<DailyChesetRewardResponse?> RequestDailyChest() => RunScript<DailyChesetRewardResponse>("RequestDailyChest", once: true);

    public static Promise<EndChestRewardResponse?> ParseEndGameStatsAndRewardSingle(MatchStats stats) =>
        RunScript<EndChestRewardResponse>("ParseEndGameStatsAndRewardSingle", stats);

    public static Promise<RankProgressData?> PostGameUpdatePlayerRank(MatchStats stats) => RunScript<RankProgressData>("PostGameUpdatePlayerRank", stats);

    /// <summary>Marks a match as having a replay, so that it stays in the history when others are dropped.</summary>
    public static Promise KeepUserMatchHistory(string matchId) => RunScript("KeepUserMatchHistory", new KeepMatchRequest { MatchId = matchId });

    public static Promise<TierProgressData?> UpdateIndividualRank(TierProgressData tier) => RunScript<TierProgressData>("UpdateIndividualRank", tier);
}
