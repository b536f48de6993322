using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Runs the profile: keeps it in step with the account, renames the player, and opens scoreboards and replays.</summary>
public sealed class ProfileMediator : WindowMediator, IOnShow, IOnHide
{
    private bool _isRenaming;

    [Inject] public ProfileView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public MatchSelectedSignal MatchSelectedSignal { get; set; } = null!;
    [Inject] public ReplaySelectedSignal ReplaySelectedSignal { get; set; } = null!;

    public void OnShowWindow()
    {
        View.goldCounter.SetCurrentValue(PlayerAccountData.BalanceOf(CurrencyKeys.Gold));
        Refresh();
    }

    public void OnHideWindow()
    {
        View.Scoreboard.SetActive(false);
        View.ChangeNameWindow.SetActive(false);
    }

    protected override void OnRegister()
    {
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, Refresh, Until.Destroyed);
        Listen(PlayerAccountData.OnModCostsChanged, Refresh, Until.Destroyed);
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        Listen(MatchSelectedSignal, ShowScoreboard, Until.Destroyed);
        Listen(ReplaySelectedSignal, StartReplay, Until.Destroyed);
        Listen(View.ExitButton.OnClick, ReturnToLobby, Until.Destroyed);
        Listen(View.UpgradesButton.OnClick, () => SetElementVisibleSignal.Dispatch(MenuElements.UpgradeStats, true), Until.Destroyed);
        Listen(View.CloseScorebardButton.OnClick, () => View.Scoreboard.SetActive(false), Until.Destroyed);
        Listen(View.EditNameButton.OnClick, OpenNameWindow, Until.Destroyed);
        Listen(View.ChangeNameButton.OnClick, ChangeName, Until.Destroyed);
        Listen(View.NicknameInput.OnSubmitted, _ => ChangeName(), Until.Destroyed);
        Listen(View.NicknameInput.OnValueChanged, _ => View.ErrorText.Alpha = 0, Until.Destroyed);
        Listen(View.CancelNameChangeButton.OnClick, () => View.ChangeNameWindow.SetActive(false), Until.Destroyed);
        foreach (var (tab, page) in View.Tabs.Zip(View.Pages))
            Listen(tab.OnValueChanged, page.SceneObject.SetActive, Until.Destroyed);
        LockstepGame.ClearOlderReplays(BundleVersionCode.GetBundleVersion());
    }

    private void OnSetElementVisible(string element, bool visible)
    {
        switch (element)
        {
            case MenuElements.Profile when visible:
                WindowManager.HideAll(forceAll: true);
                WindowManager.WindowShow(MenuWindows.Profile);
                break;
            case MenuElements.Profile:
                ReturnToLobby();
                break;
            case MenuElements.LobbyScreen or MenuElements.UpgradeStats when visible:
                WindowManager.WindowHide(MenuWindows.Profile);
                break;
        }
    }

    private void ReturnToLobby()
    {
        WindowManager.HideAll(forceAll: true);
        WindowManager.WindowShow(MenuWindows.MainLobby);
        WindowManager.WindowShow(MenuWindows.Header);
    }

    private void Refresh()
    {
        if (!View.Content!.ActiveSelf)
            return;
        var account = PlayerAccountData;
        View.profileUILoader.LoadToUI(account);
        View.TierLoader.LoadToUI(TitleData.TierTable?.ElementAtOrDefault(account.Tier - 1));
        View.Figure.Show(SkinUtils.Instance.GetSkinDataAssetBySkinId(account.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId));
        View.goldCounter.SetTargetValue(account.BalanceOf(CurrencyKeys.Gold));
        View.DisplayName.Value = $"{Text.Escape(account.Nickname)}\n<color=Amber>{account.NameIDSuffix}</color>";
        var owned = GameDataManager.Heros.Count(hero => hero.Skins.Any(skin => account.Inventory.Has(skin.Guid)));
        View.HeroesText.Value = $"{owned}/{GameDataManager.Heros.Count}";
        View.CharacterUIRoot.FillWithRows(View.CharacterCardPrefab, account.TotalGameStats,
            static (card, totals) => card.GetComponent<ProfileCharacterCardView>()!.LoadToUI(totals));
        foreach (var (index, page) in View.Pages.Index())
            page.ShowCount(index == 0 ? account.MatchHistory?.Count ?? 0 : account.TotalGameStats.Count);
    }

    private void OpenNameWindow()
    {
        View.NicknameInput.Value = PlayerAccountData.Nickname;
        View.ErrorText.Alpha = 0;
        View.ChangeNameWindow.SetActive(true);
    }

    private void ChangeName()
    {
        if (_isRenaming)
            return;
        _isRenaming = true;
        PlayerAccountData.ChangeDisplayName(View.NicknameInput.Value).Finally(() => _isRenaming = false).Done(() =>
        {
            MatchServices.Relay!.SetNickname(PlayerAccountData.PublicName);
            if (this.IsAlive())
                View.ChangeNameWindow.SetActive(false);
        }, OnRenameFailed);
    }

    private void OnRenameFailed(Exception failure)
    {
        if (!this.IsAlive())
            return;
        // The text explains the rules for names, which doesn't help after a lost connection.
        View.ErrorText.Alpha = failure.Code() == ServiceError.ConnectionLost ? 0 : 1;
        if (failure is not FormatException)
            Log.Warning($"The name could not be changed: {failure.Report()}");
        MessageManager.ShowRefusal("Can't change Name", failure);
    }

    private void ShowScoreboard(Match match)
    {
        View.Scoreboard.SetActive(true);
        View.ScoreboardTitle.Value = $"Tier {match.tier} · {MatchUILoader.TimeOf(match)}";
        View.BlueTeamContainer.Show(match.BlueStats, match.Winner == (int)Team.Blue, PlayerAccountData.BackendId);
        View.RedTeamContainer.Show(match.RedStats, match.Winner == (int)Team.Red, PlayerAccountData.BackendId);
    }

    private void StartReplay(Match match)
    {
        // The lobby would ignore the request silently, and the loading screen would stay.
        if (HeaderView.NetLockActive)
        {
            MessageManager.ShowError("Replay not started", "The game is still busy with the server. Try again in a moment.");
            return;
        }
        LoadingScreen.Show(null);
        LoadingScreen.SetTipText("Starting Replay...");
        MainLobbyMediator.StartReplay.Invoke(match.matchID);
    }
}
