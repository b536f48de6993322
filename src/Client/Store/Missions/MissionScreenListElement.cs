using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client;

/// <summary>The card of one mission: a lesson of the campaign, or a tier to play in.</summary>
public sealed class MissionScreenListElement : Behaviour
{
    public Image MissionIconImage = null!;
    public Text MissionNameText = null!;
    public Text MissionTierNameText = null!;
    public Text MissionDescriptionText = null!;
    public Text MissionAvTimeText = null!;
    public Text CompletionAmtText = null!;
    public Slider CompletionAmtSlider = null!;
    public Image MissionChest = null!;
    public Button ChestButton = null!;
    public Sprite? spriteMissionChestunlock;
    public Sprite? spriteMissionChestLock;

    /// <summary>The first of the rewards' icons; further ones are copies beside it.</summary>
    public Image RewardIcon = null!;

    /// <summary>Switches the button off while the mission is locked.</summary>
    public CanvasGroup CanvasGroup = null!;

    public Button MissionButton = null!;
    public Text MissionButtonText = null!;

    /// <summary>Shown while a finished lesson's chest waits for a press.</summary>
    public SceneObject CollectDot = null!;

    /// <summary>The light behind the card, and its colour for each tier.</summary>
    public Graphic imageFrameWork = null!;

    public List<Color> imageFrameWorks = [];

    /// <summary>Marks the tier in which the player plays.</summary>
    public SceneObject CurrentMark = null!;

    /// <summary>A marker for each kind of thing that a tier's arena may hold, named after its kind.</summary>
    public List<SceneObject> Objetives = [];

    private MissionProgress _progress = new();

    public MissionData data { get; private set; } = new();
    public string guid { get; private set; } = "";

    /// <summary>Null for a tier.</summary>
    public CampaignDataAsset? Campaign { get; private set; }

    public MissionProgress Progress => _progress.Clone();

    internal RewardIconDictionary Icons { private get; set; } = new();

    public void SetupCampaignMission(CampaignDataAsset mission, MissionProgress progress)
    {
        Campaign = mission;
        Describe(mission.Guid, mission.missionData, progress, "Lesson");
        ShowCompletion(progress.EpisodesCompleted, 0, data.ValueNeeded);
        ShowRewards(data.Rewards);
        ChestButton.Interactable = false;
        CurrentMark.SetActive(false);
        SetStatus(progress.Status != MissionStatus.Locked, progress.Status switch
        {
            MissionStatus.GrantRewards => "Collect",
            _ when mission.IsSlideshowMission => "Read",
            MissionStatus.Completed => "Replay",
            _ => "Play",
        });
    }

    public void SetupAchievementMission(AchievementMission mission, MissionProgress progress, TierTable tier, PlayerAccountData account)
    {
        Campaign = null;
        Describe(mission.guid, mission.missionData, progress, $"Tier {tier.Tier}");
        imageFrameWork.Color = imageFrameWorks[(data.id - 1) % imageFrameWorks.Count];
        ShowCompletion(account.ELO < tier.Demote ? 0 : Math.Min(account.ELO, tier.Promote), tier.Demote, tier.Promote);
        ShowRewards(data.Rewards.Where(static reward => reward.Type == RewardType.Item));
        var isChosen = account.Tier == data.id;
        CurrentMark.SetActive(isChosen);
        SetStatus(account.MaxTier >= data.id, isChosen ? "Chosen" : "Choose");
    }

    private void Describe(string missionGuid, MissionData mission, MissionProgress progress, string kind)
    {
        (guid, data, _progress) = (missionGuid, mission, progress);
        (MissionIconImage.Sprite, MissionNameText.Value, MissionTierNameText.Value) = (data.MissionIcon, data.MissionName, kind);
        (MissionDescriptionText.Value, MissionAvTimeText.Value) = (data.MissionDescription, data.MissionAvgTime);
        CollectDot.SetActive(progress.Status == MissionStatus.GrantRewards);
        MissionChest.Sprite = progress.CollectedRewards ? spriteMissionChestunlock : spriteMissionChestLock;
        var spawns = data.MapConfigAsset?.Settings.SpawnConfig.Instance;
        foreach (var marker in Objetives)
            marker.SetActive(spawns?.CheckEnabled(Enum.Parse<CharacterSubType>(marker.Name)) == true);
    }

    private void ShowCompletion(int amount, int least, int most)
    {
        CompletionAmtText.Value = $"{amount}/{most}";
        CompletionAmtSlider.NormalizedValue = Math.Clamp((float)(amount - least) / Math.Max(1, most - least), 0, 1);
    }

    /// <summary>Shows the rewards' icons, or none if the chest has been collected.</summary>
    private void ShowRewards(IEnumerable<ChestReward> rewards)
    {
        var row = RewardIcon.Transform.Parent!;
        var promised = _progress.CollectedRewards ? [] : rewards.ToList();
        while (row.Children.Count < promised.Count)
            RewardIcon.Instantiate(row);
        foreach (var (index, icon) in row.Children.Index())
        {
            icon.SceneObject.SetActive(index < promised.Count);
            if (index < promised.Count)
                icon.GetComponent<Image>()!.Sprite = Icons.Describe(promised[index].Id, 1).RewardIcon;
        }
    }

    private void SetStatus(bool isOpen, string action) =>
        (CanvasGroup.Interactable, MissionButtonText.Value, MissionIconImage.Grayness) = (isOpen, isOpen ? action : "Locked", isOpen ? 0 : 0.35f);
}
