using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Lists the missions, keeps the player's progress in them, and claims their chests.</summary>
public sealed partial class MissionsMediator : WindowMediator, IOnShow, IOnHide
{
    private readonly List<MissionScreenListElement> _rows = [];
    private bool _isShown;

    public static BrakkaAction<CampaignDataAsset> StartMission { get; } = new();

    /// <summary>Begins the mission of that index in the view's list.</summary>
    public static BrakkaAction<int> StartMissionFromBattle { get; } = new();

    /// <summary>Claims the chest of the mission with this guid.</summary>
    public static BrakkaAction<string, MissionData> ClaimCampaignRewards { get; } = new();

    /// <summary>The request for the chest of the mission with this guid has ended, successfully or not.</summary>
    public static BrakkaAction<string> onCompleteTier { get; } = new();

    [Inject] public MissionsView View { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData titleData { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public RequestClaimsTrackerData ClaimsTrackerData { get; set; } = null!;
    [Inject] public SetRewardScreenVisibleSignal ShowRewardScreenSignal { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    public void OnShowWindow()
    {
        _isShown = true;
        CheckProgress();
    }

    public void OnHideWindow()
    {
        _isShown = false;
        ShowSlideshow(false);
        View.ChestDialog.SetActive(false);
    }

    protected override void OnRegister()
    {
        Listen(View.CloseButton.OnClick, CloseWindow, Until.Destroyed);
        Listen(StartMission, BeginMission, Until.Destroyed);
        Listen(StartMissionFromBattle, BeginMissionAt, Until.Destroyed);
        Listen(ClaimCampaignRewards, (guid, data) => ClaimChest(guid, data, isPressed: true), Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, OnAccountChanged, Until.Destroyed);
        ListenToSlideshow();
        BackendManager.PromiseLoginSuccess.Then(() => PlayerAccountData.PromiseLoaded).Done(CheckProgress, static _ => { });
    }

    private void CloseWindow()
    {
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, true);
        WindowManager.WindowShow(MenuWindows.Header);
        WindowManager.WindowHide(MenuWindows.Missions);
        SetElementVisibleSignal.Dispatch(MenuElements.PrimaryNav, true);
    }

    private void ShowRows()
    {
        if (!_isShown || !this.IsAlive())
            return;
        var (progress, count) = (PlayerAccountData.GetNewestMissionProgress(), 0);
        foreach (var mission in GameDataManager.Missions)
            RowAt(count++).SetupCampaignMission(mission, progress.GetValueOrDefault(mission.Guid) ?? new());
        foreach (var (mission, tier) in GameDataManager.AchievementMissions.Zip(titleData.TierTable ?? []))
            RowAt(count++).SetupAchievementMission(mission, progress.GetValueOrDefault(mission.guid) ?? new(), tier, PlayerAccountData);
        foreach (var (index, row) in _rows.Index())
        {
            row.SceneObject.SetActive(index < count);
            row.MissionButton.Interactable = _claiming.Count == 0;
        }
    }

    private MissionScreenListElement RowAt(int index)
    {
        if (index < _rows.Count)
            return _rows[index];
        var row = View.MissionListItemPrefab.Instantiate(View.MissionList);
        row.Icons = ChestIconMap;
        row.MissionButton.OnClick.AddListener(() => OnRowPressed(row));
        row.ChestButton.OnClick.AddListener(() => ShowChestOf(row.data.id));
        _rows.Add(row);
        return row;
    }

    private void OnRowPressed(MissionScreenListElement row)
    {
        if (row.Campaign is not { } mission)
        {
            PlayerAccountData.SaveTier(row.data.id);
            CloseWindow();
        }
        else if (row.Progress.Status == MissionStatus.GrantRewards)
        {
            ClaimCampaignRewards.Invoke(row.guid, row.data);
        }
        else
        {
            StartMission.Invoke(mission);
        }
    }

    private void ShowChestOf(int tier)
    {
        View.ChestDialog.SetActive(true);
        View.ChestContents.whenLoaded.CatchAndDone(() => View.ChestContents.ShowTier(tier));
    }

    private void BeginMissionAt(int index)
    {
        if (View.CampaignDataAssets.ElementAtOrDefault(index) is { } mission)
            BeginMission(mission);
        else
            Log.Error(View.CampaignDataAssets.Count == 0 ? "Missing CampaignDataAssetLinking" : "Missing CampaignDataAssetLinking on index");
    }

    private void BeginMission(CampaignDataAsset mission)
    {
        if (mission.IsSlideshowMission)
            OpenSlideshow(mission);
        else
            MainLobbyMediator.StartMission.Invoke(mission);
        TelemetryService.WritePlayerEvent("ButtonEvent", new Dictionary<string, object?> { ["Button"] = $"Mission - {mission.missionData.MissionName}" });
    }
}
