using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Runs the upgrade screen, and opens a chest whenever the player's level rises, also while the screen is closed.</summary>
public sealed partial class UpgradeStatsMediator : WindowMediator
{
    /// <summary>The last known level of the player; not above 0 until the account has arrived.</summary>
    private int _localLevel;

    /// <summary>Whether a level's chest was requested. A failed request is repeated at the next level or reconnection.</summary>
    private bool _hasAskedForChest;

    private int _openRequests;

    [Inject] public UpgradeStatsView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public BackendAuthService AuthService { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public UIAudioManager UIAudioManager { get; set; } = null!;
    [Inject] public IChestAnimator ChestAnimator { get; set; } = null!;
    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;

    private int PendingTotalGold => PlayerAccountData.BalanceOf(CurrencyKeys.Gold);

    private bool IsShown => View.Content!.ActiveSelf;

    private bool IsInMenu => Scenes.Active.Name == View.sceneToContinueTo;

    protected override void OnRegister()
    {
        (_localLevel, _confirmedRanks) = (PlayerAccountData.Level, PlayerAccountData.Mods);
        Listen(PlayerAccountData.OnUserCurrencyChanged, UpdateRows, Until.Destroyed);
        Listen(PlayerAccountData.OnModCostsChanged, OnPricesRead, Until.Destroyed);
        Listen(PlayerAccountData.OnUserDataChanged, OnPlayerUserDataUpdated, Until.Destroyed);
        Listen(ServerConnection.OnReconnected, () => _hasAskedForChest = false, Until.Destroyed);
        Listen(PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated, (_, payload) => OnBalancesRead(payload.UserVirtualCurrency), Until.Destroyed);
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        Listen(ServerConnection.OnClosing, SendWaitingPurchases, Until.Destroyed);
        Listen(View.UpgradeAllButton.OnClick, OnUpgradeAllPressed, Until.Destroyed);
        Listen(View.GoldButton.OnClick, OnGoldPressed, Until.Destroyed);
        Listen(View.ContinueButton.OnClick, OnContinuePressed, Until.Destroyed);
        Listen(View.CloseButton.OnClick, Close, Until.Destroyed);
        foreach (var row in View.Rows)
        {
            foreach (var rank in row.UpgradeButtonsSorted)
                Listen(rank.Button.OnClick, () => OnRankPressed(row, rank), Until.Destroyed);
        }
    }

    protected override void OnRemove()
    {
        if (View.ChestPicture.ActiveSelf)
            ChestAnimator.HideChest();
    }

    // All screens share one 3D chest, and the rewards screen and the report after a match take precedence.
    protected override void OnLateFrame()
    {
        var isTaken = MainRewardsScreenMediator.Instance is { IsBusy: true };
        var showsChest = IsShown && !isTaken && IsInMenu;
        if (showsChest == View.ChestPicture.ActiveSelf)
            return;
        View.ChestPicture.SetActive(showsChest);
        View.FlatChestPicture.SetActive(!showsChest);
        if (showsChest)
        {
            ChestAnimator.ShowChest(View.levelUpChestType);
            ChestAnimator.OpenChest(open: false, animate: false);
        }
        else if (!isTaken)
        {
            ChestAnimator.HideChest();
        }
    }

    private void OnSetElementVisible(string element, bool visible)
    {
        if (element != MenuElements.UpgradeStats || visible == IsShown)
            return;
        View.Content!.SetActive(visible);
        UIAudioManager.SendPlayRequest(visible ? View.OpenSound : View.CloseSound, visible ? UIAudioPriority.Open : UIAudioPriority.Close);
        if (!visible)
        {
            SendWaitingPurchases();
            return;
        }
        View.GoldButton.Interactable = IsInMenu;
        View.GoldCounter.SetCurrentValue(Math.Max(0, PendingTotalGold));
        UpdateRows();
        RefreshPrices();
    }

    private void RefreshPrices()
    {
        if (AuthService.IsLoggedIn)
            ShowActivityDuring(PlayerAccountData.RefreshModsCosts());
    }

    private void ShowActivityDuring(Promise request)
    {
        Count(+1);
        request.Finally(() => Count(-1)).Done(rejected: static failure => Log.Warning($"The upgrades could not be refreshed: {failure.Message}"));

        void Count(int change)
        {
            _openRequests += change;
            if (this.IsAlive())
                View.SetPendingUIVisible(_openRequests > 0);
        }
    }

    private void UpdateRows()
    {
        if (!this.IsAlive() || !IsShown)
            return;
        if (PendingTotalGold >= 0)
            View.GoldCounter.SetTargetValue(PendingTotalGold);
        var prices = PlayerAccountData.ModCosts?.Table;
        var isKnown = prices is not null && !prices.ContainsValue(null) && !PlayerAccountData.PromiseLoaded.IsPending;
        View.UpgradeAllButton.Interactable &= isKnown;
        foreach (var row in View.Rows)
        {
            row.SceneObject.SetActive(isKnown);
            if (isKnown)
                row.UpdateRow(RankOf(row.StatType), prices![row.StatType.ToString()]!, PendingTotalGold, View.State);
        }
        if (!isKnown)
        {
            View.UpgradeAllHint.Value = "Waiting for the prices. If they don't come, check your connection and open this screen again.";
            return;
        }
        View.ShowLevel(PlayerAccountData.Level, PendingTotalGold);
    }

    private void OnPricesRead()
    {
        UpdateRows();
        if (View.State != UpgradeStatsState.JustLeveledUp)
            return;
        // The new level's prices arrive after the level itself. Only now is it known whether there are any: the highest has none.
        View.State = UpgradeStatsState.ReadyForInput;
        UpdateRows();
    }

    private void OnPlayerUserDataUpdated()
    {
        var hasRisen = _localLevel > 0 && _localLevel < PlayerAccountData.Level;
        (_localLevel, _confirmedRanks) = (PlayerAccountData.Level, PlayerAccountData.Mods);
        if (hasRisen)
            View.State = UpgradeStatsState.JustLeveledUp;
        if (PlayerAccountData.LevelChestsDue > 0 && (hasRisen || !_hasAskedForChest))
            OpenLevelChest();
        UpdateRows();
    }

    private void OpenLevelChest()
    {
        _hasAskedForChest = true;
        TelemetryService.WritePlayerEvent("LevelUpRewardGranted",
            new Dictionary<string, object?> { ["Level"] = PlayerAccountData.Level, ["PassLevel"] = PlayerAccountData.PassLevel });
        Chests.Open(ChestRarity.Green, "Level Up Bonus",
                static () => PromiseCloudScript.RequestBattleChest(new() { [nameof(BattleChestRequest.autoReward)] = true })
                    .Then(static reply => reply?.Reward),
                "BattleChesetRewardResponse was null")
            // A won item must reach the loadout, and another chest may be due. A failure has been reported with the claim.
            .Then(_ =>
            {
                _hasAskedForChest = false;
                PlayerAccountData.RefreshPlayerAccountData().CatchAndDone();
            }, static _ => { })
            .CatchAndDone();
    }

    private void OnGoldPressed()
    {
        Close();
        SetElementVisibleSignal.Dispatch(MenuElements.Store, true);
        SetElementVisibleSignal.Dispatch(MenuElements.StoreGoldAndGems, true);
    }

    private void OnContinuePressed()
    {
        if (IsInMenu)
        {
            Close();
            return;
        }
        SendWaitingPurchases();
        BrakkaUIMediator.ForceLeaveGame.Invoke();
    }

    private void Close() => SetElementVisibleSignal.Dispatch(MenuElements.UpgradeStats, false);
}
