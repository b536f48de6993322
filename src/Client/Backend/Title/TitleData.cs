using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The settings that the server gives all its players, and the season's challenges and rewards.</summary>
[Storable]
public sealed partial class TitleData
{
    /// <summary>Published as a property of every match room.</summary>
    public int MapLevel;

    private TitleBackingData _backing = new();

    public BrakkaAction OnTitleDataLoaded { get; } = new();
    public BrakkaAction ChallengesChanged { get; } = new();
    public BrakkaAction BattleRewardsChanged { get; } = new();

    public Promise PromiseLoaded { get; } = new("Title data");
    public Promise PromiseChallenges { get; } = new("Challenges");
    public Promise PromiseBattlePassRewards { get; } = new("Pass rewards");

    public IReadOnlyList<Challenge> Challenges { get; private set; } = [];
    public IReadOnlyList<BattlePassReward> BattlePassRewards { get; private set; } = [];

    /// <summary>The steps of the balancing before a match, in their order.</summary>
    public IReadOnlyList<StatModifier?> StatModifiers { get; private set; } = [];

    [Obsolete("Use SeasonId.")]
    public int CurrentSeason => SeasonId;

    /// <summary>Starts taking in the server's answers. Listeners that read the title data must be added later.</summary>
    public void Enable()
    {
        PromiseCloudScript.OnGetTitleData.AddListener(OnGetTitleData);
        PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated.AddListener(OnLocalPlayerInfoPayloadUpdated);
    }

    public void Disable()
    {
        PromiseLoaded.Abandon("Title Data was unloaded before player logged in");
        foreach (var promise in new[] { PromiseChallenges, PromiseBattlePassRewards })
            promise.Abandon("Title Data was unloaded before realtimeDatabase loaded");
        PromiseCloudScript.OnGetTitleData.RemoveListener(OnGetTitleData);
        PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated.RemoveListener(OnLocalPlayerInfoPayloadUpdated);
    }

    public Promise RefreshTitleData() => PromiseCloudScript.GetTitleData().Demphen();

    public void SetChallenges(IEnumerable<Challenge>? challenges)
    {
        Challenges = [.. challenges ?? []];
        if (PromiseChallenges.IsPending)
            PromiseChallenges.Resolve();
        ChallengesChanged.Invoke();
    }

    public void SetBattlePassRewards(IEnumerable<BattlePassReward>? rewards)
    {
        BattlePassRewards = [.. rewards ?? []];
        if (PromiseBattlePassRewards.IsPending)
            PromiseBattlePassRewards.Resolve();
        BattleRewardsChanged.Invoke();
    }

    /// <summary>The tier whose chest holds the item; 0 when there is none.</summary>
    public int TierThatGives(string itemId) => TierTable?.FirstOrDefault(row => row.Reward.Any(reward => reward.Id == itemId))?.Tier ?? 0;

    public int GetPrizeMaxWeight() => WheelPrizes?.Sum(static prize => prize.weight) ?? 0;

    /// <summary>Draws a prize of the wheel by weight; null when there is none.</summary>
    public PrizeData? GetPrize()
    {
        var mark = Dice.Range(0, GetPrizeMaxWeight());
        return WheelPrizes?.FirstOrDefault(prize => (mark -= prize.weight) < 0);
    }

    private void OnGetTitleData(TitleDataResult result) => Deserialize(result.Data);

    private void OnLocalPlayerInfoPayloadUpdated(InfoRequestParameters? request, InfoResultPayload payload)
    {
        if (request is null or { GetTitleData: true } && payload.TitleData is { } data)
            Deserialize(data);
    }

    private void Deserialize(Dictionary<string, string> data)
    {
        _backing = KeyValueRecord.Read(data.Select(static pair => (pair.Key, pair.Value)), _backing);
        StatModifiers = _backing.StatModifiers?.ToList(static warning => Log.Warning(warning)) ?? [];
        OnTitleDataLoaded.Invoke();
        if (PromiseLoaded.IsPending)
            PromiseLoaded.Resolve();
    }
}
