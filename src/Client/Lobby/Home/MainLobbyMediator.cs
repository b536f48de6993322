using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The hub of the menu: shows the player's hero at home and leads to every other screen.</summary>
public sealed partial class MainLobbyMediator : WindowMediator, IOnShow, IOnHide
{
    private const float VersionCheckDelaySeconds = 0.05f;

    private bool firstShow = true;
    private bool _hasAskedForUpdate;
    private Promotions _promotions = null!;

    /// <summary>Plays the recording of the match with this id.</summary>
    public static BrakkaAction<string> StartReplay { get; } = new();

    public static BrakkaAction<CampaignDataAsset> StartMission { get; } = new();

    /// <summary>The player has closed the popup of a battle or a tutorial that could not be entered.</summary>
    public static BrakkaAction onConnectionFailed { get; } = new();

    /// <summary>Hides all windows; with true, also those that usually stay.</summary>
    public static BrakkaAction<bool> HideAllWIndows { get; } = new();

    [Inject] public MainLobbyView View { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public UIAudioManager UIAudioManager { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;
    [Inject] public PositionCharacterSignal PositionCharacterSignal { get; set; } = null!;

    public void OnShowWindow()
    {
        LobbyScene.ShowRender("Jungle");
        View.PrimaryNavObject.SetActive(true);
        ShowHome(true);
        View.Header?.SetNetLockActive(false);
        if (firstShow)
            AudioService.PlayAudioClipByName(AudioChannel.Music1, LobbyScene.MenuMusicName);
        firstShow = false;
        Delay(VersionCheckDelaySeconds, CheckReleasedVersionCode);
        _promotions.Offer();
    }

    public void OnHideWindow() => View.Header?.SetNetLockActive(false);

    public void CheckCurrentTier()
    {
        var index = PlayerAccountData.Tier - 1;
        View.mission.SetupAchievementMission(
            GameDataManager.AchievementMissions.ElementAtOrDefault(index), TitleData.TierTable?.ElementAtOrDefault(index), PlayerAccountData);
    }

    protected override void OnRegister()
    {
        var entry = SceneObject.GetComponent<BattleEntryMediator>()!;
        _promotions = new(PlayerAccountData, MessageManager, mayShow: () => this.IsAlive() && !entry.IsUnderWay && !HeaderView.NetLockActive);
        ListenToNavigation();
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        Listen(HideAllWIndows, WindowManager.HideAll, Until.Destroyed);
        Listen(PlayerAccountData.OnUserStatisticsChanged, CheckCurrentTier, Until.Destroyed);
        Promise.All(TitleData.PromiseLoaded, PlayerAccountData.PromiseLoaded).CatchAndDone(() =>
        {
            BackendManager.EnforceEULAAgreement();
            BackendManager.EnforcePrivacyAgreement();
        });
    }

    private void ShowHome(bool visible)
    {
        SetLobbyVisibility(visible);
        CheckCurrentTier();
    }

    private void SetLobbyVisibility(bool visible)
    {
        View.NewsNotificationText.Value = TitleData.DailyMessage ?? "";
        View.NewsNotificationText.Transform.Parent!.SceneObject.SetActive(visible && View.NewsNotificationText.Value != "");
        View.LobbyScreen.SetActive(visible);
        if (visible)
            SetupLobbyHero();
    }

    private void SetupLobbyHero()
    {
        GameDataManager.TryGetLockstepAssetByCatalog<SkinDataAsset>(PlayerAccountData.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId, out var skin);
        View.PromoHeroName.Value = skin?.CatalogItem.DisplayName ?? "";
        SkinSelectSignal.Dispatch(skin);
        PositionCharacterSignal.Dispatch(CharacterPosition.ReCenter);
    }

    private void CheckReleasedVersionCode()
    {
        if (_hasAskedForUpdate || TitleData.GooglePlayPage_URL is not { Length: > 0 } page
            || !Versions.IsNewer(TitleData.ReleasedVersionCode, BundleVersionCode.GetBundleVersionNumberOnly()))
            return;
        _hasAskedForUpdate = true;
        MessageManager.ShowMessage(MessageType.UpdateGame, new UpdateGameMessageData { Url = page });
    }
}
