using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// The signed-in player's account. It is updated by the answer to any request about the player that goes through
/// <see cref="PromiseCloudScript"/>, and holds its events back until the account has first arrived.
/// </summary>
[Storable]
public sealed partial class PlayerAccountData
{
    private static readonly InfoRequestParameters DefaultRequest = new()
    {
        GetPlayerProfile = true,
        GetPlayerStatistics = true,
        GetUserAccountInfo = true,
        GetUserData = true,
        GetUserInventory = true,
        GetUserVirtualCurrency = true,
    };

    private PlayerProfile? _profile;
    private AccountInfo? _accountInfo;
    private bool _isUpdating;

    public BrakkaAction OnUserProfileChanged { get; } = new();
    public BrakkaAction OnUserNameChanged { get; } = new();
    public BrakkaAction OnUserAccountInfoChanged { get; } = new();
    public BrakkaAction OnUserInventoryChanged { get; } = new();
    public BrakkaAction OnUserDataChanged { get; } = new();
    public BrakkaAction OnUserStatisticsChanged { get; } = new();
    public BrakkaAction OnUserCurrencyChanged { get; } = new();
    public BrakkaAction OnModCostsChanged { get; } = new();

    /// <summary>After any change; once for an answer that brings many.</summary>
    public BrakkaAction OnPlayerAccountDataChanged { get; } = new();

    /// <summary>Resolves when the account has first arrived.</summary>
    public Promise PromiseLoaded { get; } = new("Account data");

    [Inject] public IRealtimeDatabaseService? RealtimeDatabaseService { get; set; }

    /// <summary>Null before the account has arrived.</summary>
    public string? BackendId => _accountInfo?.BackendId;

    public IReadOnlyList<FriendInfo> Friends { get; private set; } = [];

    public IReadOnlyList<StatisticValue> PlayerStatistics { get; private set; } = [];

    /// <summary>Null until <see cref="RefreshModsCosts"/> has fetched it.</summary>
    public ModTable? ModCosts { get; set; }

    public int ELO { get; set; }
    public int MaxELO { get; set; }
    public int Tier { get; set; }
    public int MaxTier { get; private set; }

    // The values before the latest match, noted at its end so that its report can show the change.
    public int previousTier { get; set; }
    public int previousMaxTier { get; set; }
    public int previousELO { get; set; }

    /// <summary>What other players see: online, in a match, or neither.</summary>
    public PlayerOnlineState PlayerState
    {
        get => RealtimeDatabaseService?.LocalPlayerReference?.State ?? PlayerOnlineState.Offline;
        set => RealtimeDatabaseService?.LocalPlayerReference?.SetState(value);
    }

    /// <summary>Starts taking in the server's answers.</summary>
    public void Enable()
    {
        PromiseCloudScript.OnFriendListUpdated.AddListener(OnOnFriendListUpdated);
        PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated.AddListener(OnLocalPlayerInfoPayloadUpdated);
        PromiseCloudScript.OnInventoryUpdated.AddListener(OnInventoryUpdated);
        PromiseCloudScript.OnLocalPlayerNameChange.AddListener(OnLocalPlayerNameChange);
        PromiseCloudScript.OnGetUserData.AddListener(OnGetUserData);
    }

    /// <summary>Stops taking in answers and forgets the player. Pending promises reject, unless the program ends.</summary>
    public void Disable()
    {
        PromiseLoaded.Abandon("Player Account Data was unloaded before player logged in");
        foreach (var promise in new[] { PromiseChallengeProgress, PromisePlayerBattlePassRewards })
            promise.Abandon("Player Account Data was unloaded before RealtimeDatabase loaded");
        PromiseCloudScript.OnFriendListUpdated.RemoveListener(OnOnFriendListUpdated);
        PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated.RemoveListener(OnLocalPlayerInfoPayloadUpdated);
        PromiseCloudScript.OnInventoryUpdated.RemoveListener(OnInventoryUpdated);
        PromiseCloudScript.OnLocalPlayerNameChange.RemoveListener(OnLocalPlayerNameChange);
        PromiseCloudScript.OnGetUserData.RemoveListener(OnGetUserData);
        CleanUpData();
    }

    /// <param name="request">Null asks for the whole account.</param>
    public Promise RefreshPlayerAccountData(InfoRequestParameters? request = null) =>
        PromiseCloudScript.GetLocalPlayerCombinedInfo(request ?? DefaultRequest).Demphen();

    public Promise RefreshUserInventoryAndCurrency() => RefreshPlayerAccountData(new() { GetUserInventory = true, GetUserVirtualCurrency = true });

    /// <param name="keys">Null reads all. Keys that are not asked for go back to their defaults.</param>
    public Promise RefreshUserData(List<string>? keys = null) => PromiseCloudScript.GetUserData(keys).Demphen();

    public Promise RefreshModsCosts()
    {
        var refreshed = new Promise("Upgrade costs");
        PromiseCloudScript.GetModsUpgradeTable().Then(table =>
        {
            ModCosts = table;
            return PromiseLoaded;
        }).Done(() =>
        {
            refreshed.Resolve();
            OnModCostsChanged.Invoke();
        }, refreshed.Reject);
        return refreshed;
    }

    /// <summary>Chooses the tier to play in, among those reached. A failure is only logged.</summary>
    public void SaveTier(int tier) => PromiseCloudScript.UpdateIndividualRank(new TierProgressData
    {
        PlayerId = BackendAuthService.BackendId,
        ELO = ELO,
        MaxELO = MaxELO,
        Tier = tier,
        MaxTier = MaxTier,
    }).Then(saved =>
    {
        Log.Information("OnSuccess");
        if (saved is null)
            Log.Error("no Tier Data");
        else
            RefreshPlayerAccountData().CatchAndDone();
    }, static failure => Log.Error(failure.Message)).Done(static () => Log.Information("OnDone"));

    public void SetElo(int elo) => ELO = elo;

    public void SetMaxTier(int maxTier) => MaxTier = maxTier;

    private void CleanUpData()
    {
        ForgetUnsaved();
        (_profile, _accountInfo, _userData) = (null, null, new() { WeekId = WeekId });
        (Friends, PlayerStatistics, TotalGameStats, PlayerBattlePassRewards) = ([], [], [], []);
        DisplayName = Nickname = NameIDSuffix = "";
        LoadoutConfig.Slots.Clear();
        _inventory.Clear();
    }

    private void ForgetUnsaved()
    {
        _storedLoadout = null;
        _unsent.Clear();
    }

    private void OnLocalPlayerInfoPayloadUpdated(InfoRequestParameters? request, InfoResultPayload payload)
    {
        request ??= DefaultRequest;
        _isUpdating = true;
        try
        {
            if (request.GetPlayerProfile)
                OnProfileUpdated(payload.PlayerProfile);
            ProcessName();
            if (request.GetUserAccountInfo)
                OnAccountInfoUpdated(payload.AccountInfo);
            if (request.GetPlayerStatistics)
                OnSetPlayerStatistics(payload.PlayerStatistics);
            if (request.GetUserVirtualCurrency)
                OnSetVirtualCurrency(payload.UserVirtualCurrency);
            OnInventoryUpdated(payload.UserInventory, request.GetUserInventory);
            if (request.GetUserData)
                OnGetUserData(null, payload.UserData);
        }
        finally
        {
            _isUpdating = false;
        }
        // The lobby opens on the first change, and must find the loadout complete.
        if (PromiseLoaded.IsPending)
            ValidateLoadout();
        Log.Guard(OnPlayerAccountDataChanged.Invoke);
        if (PromiseLoaded.IsPending)
            PromiseLoaded.Resolve();
    }

    private void OnProfileUpdated(PlayerProfile? profile)
    {
        if (profile is null)
            return;
        _profile = profile;
        Announce(OnUserProfileChanged);
    }

    private void OnAccountInfoUpdated(AccountInfo? info)
    {
        if (info is null)
            return;
        if (info.BackendId != BackendId)
            ForgetUnsaved();
        _accountInfo = info;
        Announce(OnUserAccountInfoChanged);
    }

    private void OnSetPlayerStatistics(List<StatisticValue>? statistics)
    {
        if (statistics is null)
            return;
        PlayerStatistics = statistics;
        ELO = ValueOf("ELO") ?? ELO;
        MaxELO = ValueOf("MaxELO") ?? MaxELO;
        Tier = ValueOf("Tier") ?? Tier;
        MaxTier = ValueOf("MaxTier") ?? MaxTier;
        Announce(OnUserStatisticsChanged);

        int? ValueOf(string name) => statistics.Find(statistic => statistic.StatisticName == name)?.Value;
    }

    private void OnOnFriendListUpdated(IReadOnlyList<FriendInfo> friends)
    {
        Friends = friends;
        PromiseLoaded.CatchAndDone(OnPlayerAccountDataChanged.Invoke);
    }

    private void Announce(Action prepare, BrakkaAction changed)
    {
        PromiseLoaded.CatchAndDone(prepare);
        Announce(changed);
    }

    private void Announce(BrakkaAction changed)
    {
        PromiseLoaded.CatchAndDone(changed.Invoke);
        if (!_isUpdating)
            PromiseLoaded.CatchAndDone(OnPlayerAccountDataChanged.Invoke);
    }
}
