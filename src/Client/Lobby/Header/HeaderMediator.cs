using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Keeps the header in step with the account, and opens what its buttons lead to.</summary>
public sealed class HeaderMediator : WindowMediator, IOnShow, IOnHide
{
    private const float BatteryPollSeconds = 5;

    private Routine? _batteryPoll;

    /// <summary>Acts like a press on the upgrade bar.</summary>
    public static BrakkaAction OpenUpgradeStats { get; } = new();

    [Inject] public HeaderView View { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public SettingsScreenController SettingsScreen { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    private bool IsGuarded => HeaderView.NetLockActive || WindowManager.IsActive(MenuWindows.PreMatch);

    public void OnShowWindow()
    {
        PollBattery();
        _batteryPoll?.Stop();
        _batteryPoll = Repeat(BatteryPollSeconds, PollBattery);
        OnNameChanged();
        OnUserStatisticsChanged();
        OnUserCurrencyChanged();
    }

    public void OnHideWindow()
    {
        _batteryPoll?.Stop();
        View.SetNetLockActive(false);
    }

    protected override void OnRegister()
    {
        Listen(View.Profile.OnClick, () => ShowUnlessGuarded(MenuElements.Profile), Until.Destroyed);
        Listen(View.UpgradeShortcut.OnClick, UpgradesShortcutOnClick, Until.Destroyed);
        Listen(View.GemsButton.OnClick, () => ToggleStore(MenuElements.StoreGoldAndGems), Until.Destroyed);
        Listen(View.GoldButton.OnClick, () => ToggleStore(MenuElements.StoreGoldAndGems), Until.Destroyed);
        Listen(View.KeysButton.OnClick, () => ToggleStore(page: null), Until.Destroyed);
        Listen(View.Settings.OnClick, OnShowSettings, Until.Destroyed);
        Listen(View.loadoutButton.OnClick, OnLoadoutClick, Until.Destroyed);

        Listen(PlayerAccountData.OnModCostsChanged, RefreshXPBarUI, Until.Destroyed);
        Listen(PlayerAccountData.OnUserDataChanged, OnUserDataChanged, Until.Destroyed);
        Listen(PlayerAccountData.OnUserCurrencyChanged, OnUserCurrencyChanged, Until.Destroyed);
        Listen(PlayerAccountData.OnUserNameChanged, OnNameChanged, Until.Destroyed);
        Listen(PlayerAccountData.OnUserStatisticsChanged, OnUserStatisticsChanged, Until.Destroyed);

        Listen(OpenUpgradeStats, UpgradesShortcutOnClick, Until.Destroyed);
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        Listen(SkinSelectSignal, _ => ShowPortrait(), Until.Destroyed);
        View.SetNetLockActive(false);
    }

    protected override void OnRemove() => View.SetNetLockActive(false);

    private void OnUserDataChanged() =>
        PlayerAccountData.RefreshModsCosts().Done(rejected: static failure => Log.Warning($"The prices of upgrades were not read: {failure.Message}"));

    private void OnNameChanged() => View.DisplayName.Value = PlayerAccountData.Nickname;

    private void OnUserStatisticsChanged() => View.TierTextCounter.SetCurrentValue(PlayerAccountData.Tier);

    private void ShowPortrait() =>
        View.Portrait.Sprite = SkinUtils.Instance.GetSkinDataAssetBySkinId(PlayerAccountData.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId)?.SkinSprite_128;

    private void OnUserCurrencyChanged()
    {
        View.GemsTextCounter.SetTargetValue(PlayerAccountData.BalanceOf(CurrencyKeys.Gem));
        View.GoldTextCounter.SetTargetValue(PlayerAccountData.BalanceOf(CurrencyKeys.Gold));
        View.KeysTextCounter.SetTargetValue(PlayerAccountData.BalanceOf(CurrencyKeys.Key));
        RefreshXPBarUI();
    }

    private void RefreshXPBarUI()
    {
        View.LevelTextCounter.SetCurrentValue(PlayerAccountData.Level);
        if (PlayerAccountData.ModCosts is not { } costs)
            return;
        var gold = PlayerAccountData.UserVirtualCurrency.GetValueOrDefault(CurrencyKeys.Gold);
        var wholeLevel = (float)costs.Table.Values.SelectMany(static options => options ?? []).Sum(static option => option.Cost);
        View.XPSlider.Value = wholeLevel > 0 ? (wholeLevel - costs.BuyAllCost) / wholeLevel : 1;
        View.UpgradeableSlider?.Value = wholeLevel > 0 ? (wholeLevel + gold - costs.BuyAllCost) / wholeLevel : 1;
        View.XPSliderParticleSystem?.SetActive(gold >= costs.BuyAllCost);
        View.UpgradeShortcutParticleSystem.SetActive(gold >= costs.BuyAllCost);
        View.upgradesIndicator.SetActive(!PlayerAccountData.IsSavingForFirstHero && costs.CanBuyAllMod(gold, PlayerAccountData.Mods));
    }

    private void PollBattery()
    {
        var level = Battery.ReadLevel();
        View.BatteryLevel.Transform.Parent!.SceneObject.SetActive(level is not null);
        View.BatteryLevel.FillAmount = level ?? 0;
    }

    private void UpgradesShortcutOnClick() => ShowUnlessGuarded(MenuElements.UpgradeStats);

    private void ShowUnlessGuarded(string element)
    {
        if (!IsGuarded)
            SetElementVisibleSignal.Dispatch(element, true);
    }

    private void ToggleStore(string? page)
    {
        if (!IsGuarded && TogglePage(MenuWindows.Store) && page is not null)
            SetElementVisibleSignal.Dispatch(page, true);
    }

    private void OnLoadoutClick()
    {
        if (!HeaderView.NetLockActive)
            TogglePage(MenuWindows.Loadout);
    }

    /// <summary>Opens a window in place of all others, or leads home if it is open. True when it is open afterwards.</summary>
    private bool TogglePage(string window)
    {
        var wasOpen = WindowManager.IsActive(window);
        WindowManager.HideAll();
        var isOpen = !wasOpen && WindowManager.GetWindowView(window) is not null;
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, !isOpen);
        if (isOpen)
            WindowManager.WindowShow(window);
        return isOpen;
    }

    private void OnShowSettings()
    {
        SettingsScreen.Show();
        WindowManager.WindowHide(MenuWindows.Profile);
    }

    private void OnSetElementVisible(string element, bool visible)
    {
        if (element != MenuElements.UpgradeStats)
            return;
        if (visible)
            WindowManager.WindowHide(MenuWindows.Header, force: true);
        else
            WindowManager.WindowShow(MenuWindows.Header);
    }
}
