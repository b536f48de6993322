using System.Text.Json;
using Thornmaw.Services;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

// One property for each key of the server's title data.
public sealed partial class TitleData
{
    internal static IEnumerable<ContentFault> FaultsOf(string file, Dictionary<string, string> values) =>
        KeyValueRecord.FaultsOf<TitleBackingData>(file, "", values);

    public AdsObject? AdsObject => _backing.AdsObject;
    public IReadOnlyList<string>? AvailableStores => _backing.AvailableStores;
    public int BattleChestUnlockCount => _backing.BattleChestUnlockCount;
    public IReadOnlyList<string> BotNames => _backing.BotNames;
    public string? DailyMessage => _backing.DailyMessage;
    public DateTime EULA_Date => _backing.EULA_Date;
    public string? EULA_Url => _backing.EULA_Url;

    /// <summary>Players with fewer matches don't wait for opponents. Below 0, the game decides.</summary>
    public int GameMatchCountThreshold => _backing.GameMatchCountThreshold;

    public string? GooglePlayPage_URL => _backing.GooglePlayPage_URL;

    /// <summary>Players with fewer matches play alone among bots. Below 0, the game decides.</summary>
    public int GroupMatchCountThreshold => _backing.GroupMatchCountThreshold;

    public bool IsAIEnabled => _backing.IsAIEnabled;
    public IReadOnlyDictionary<string, List<string>>? LoadingTips => _backing.LoadingTips;
    public float MatchMatchRecoveryTimeoutPadding => _backing.MatchMatchRecoveryTimeoutPadding;
    public DateTime Privacy_Date => _backing.Privacy_Date;
    public string? Privacy_Url => _backing.Privacy_Url;
    public string? ReleasedVersionCodeAndroid => _backing.ReleasedVersionCodeAndroid;
    public int SeasonId => _backing.SeasonId;
    public float TelemBatchTimer => _backing.TelemBatchTimer;
    public IReadOnlyList<TierTable>? TierTable => _backing.TierTable;
    public string? UserCommentEmail => _backing.UserCommentEmail;
    public IReadOnlyList<PrizeData>? WheelPrizes => _backing.WheelPrizes;

    /// <summary>The newest version that players can get.</summary>
    public string? ReleasedVersionCode => _backing.ReleasedVersionCodeAndroid;

    // A server may send these too; no screen depends on them.
    public string? AppleStorePage_URL => _backing.AppleStorePage_URL;
    public AnalyticsSettings? AnalyticsConfig => _backing.AnalyticsConfig;
    public int BattleChestPercIncreasePerLevel => _backing.BattleChestPercIncreasePerLevel;
    public IReadOnlyList<JsonElement>? BattleChestRewardTable => _backing.BattleChestRewardTable;
    public JsonElement? BattleChestRewards => _backing.BattleChestRewards;
    public int BattlePassMaxTiers => _backing.BattlePassMaxTiers;
    public IReadOnlyList<JsonElement>? DailyChestRewardTable => _backing.DailyChestRewardTable;
    public int DeathmatchKills => _backing.DeathmatchKills;
    public float DeathmatchTime => _backing.DeathmatchTime;
    public int DebugMapLevel => _backing.DebugMapLevel;
    public IReadOnlyList<string>? DefaultClasses => _backing.DefaultClasses;
    public IReadOnlyList<string>? DefaultSkins => _backing.DefaultSkins;
    public int ELOMaxRange => _backing.ELOMaxRange;
    public int ELOMinRange => _backing.ELOMinRange;
    public float FindGameMatchThreshold => _backing.FindGameMatchThreshold;
    public int MatchHistoryCount => _backing.MatchHistoryCount;
    public int MatchTimeOutGame => _backing.MatchTimeOutGame;
    public int MatchTimeOutGroup => _backing.MatchTimeOutGroup;
    public int MaxModRank => _backing.MaxModRank;
    public int MaxProfileLevelDiff => _backing.MaxProfileLevelDiff;
    public JsonElement? MissionChestRewardTable => _backing.MissionChestRewardTable;
    public int ModIncreasePerLevel => _backing.ModIncreasePerLevel;
    public int ModUpgradeBaseCost => _backing.ModUpgradeBaseCost;
    public int ModUpgradeCostModifier => _backing.ModUpgradeCostModifier;
    public string? ReleasedVersionCodeIOS => _backing.ReleasedVersionCodeIOS;
    public int SkinSelectionTimeInSeconds => _backing.SkinSelectionTimeInSeconds;
    public JsonElement? VersionInfo => _backing.VersionInfo;
    public IReadOnlyList<JsonElement>? WatchAdsRewardTable => _backing.WatchAdsRewardTable;

    /// <summary>The field names are the keys; the initial values hold for keys that the server does not send.</summary>
    private sealed class TitleBackingData
    {
        public AdsObject? AdsObject;
        public IReadOnlyList<string>? AvailableStores;
        public int BattleChestUnlockCount;
        public IReadOnlyList<string> BotNames = BuiltInBotNames.All;
        public string? DailyMessage;
        public DateTime EULA_Date;
        public string? EULA_Url;
        public int GameMatchCountThreshold = -1;
        public string? GooglePlayPage_URL;
        public int GroupMatchCountThreshold = -1;
        public bool IsAIEnabled;
        public IReadOnlyDictionary<string, List<string>>? LoadingTips;
        public float MatchMatchRecoveryTimeoutPadding = 15;
        public DateTime Privacy_Date;
        public string? Privacy_Url;
        public string? ReleasedVersionCodeAndroid;
        public int SeasonId;
        public SerializableStatModifiers? StatModifiers;
        public float TelemBatchTimer;
        public IReadOnlyList<TierTable>? TierTable;
        public string? UserCommentEmail;
        public IReadOnlyList<PrizeData>? WheelPrizes;

        public string? AppleStorePage_URL;
        public AnalyticsSettings? AnalyticsConfig;
        public int BattleChestPercIncreasePerLevel;
        public IReadOnlyList<JsonElement>? BattleChestRewardTable;
        public JsonElement? BattleChestRewards;
        public int BattlePassMaxTiers;
        public IReadOnlyList<JsonElement>? DailyChestRewardTable;
        public int DeathmatchKills;
        public float DeathmatchTime;
        public int DebugMapLevel;
        public IReadOnlyList<string>? DefaultClasses;
        public IReadOnlyList<string>? DefaultSkins;
        public int ELOMaxRange;
        public int ELOMinRange;
        public float FindGameMatchThreshold;
        public int MatchHistoryCount;
        public int MatchTimeOutGame;
        public int MatchTimeOutGroup;
        public int MaxModRank;
        public int MaxProfileLevelDiff;
        public JsonElement? MissionChestRewardTable;
        public int ModIncreasePerLevel;
        public int ModUpgradeBaseCost;
        public int ModUpgradeCostModifier;
        public string? ReleasedVersionCodeIOS;
        public int SkinSelectionTimeInSeconds;
        public JsonElement? VersionInfo;
        public IReadOnlyList<JsonElement>? WatchAdsRewardTable;
    }
}
