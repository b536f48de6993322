using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Lists what the chest of the player's tier holds.</summary>
public sealed class TierChestView : View
{
    public Text textChest = null!;
    public RectTransform gridLayout = null!;
    public TierRewardView rewardPrefab = null!;

    [Inject] public PlayerAccountData? PlayerAccountData { get; set; }
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    /// <summary>Lists the chest of any tier.</summary>
    public void ShowTier(int tier)
    {
        var mission = Array.Find(GameDataManager.AchievementMissions, candidate => candidate.missionData.id == tier)?.missionData;
        textChest.Value = $"{mission?.MissionName} CHEST";
        foreach (var line in gridLayout.Children.ToArray())
            line.SceneObject.Destroy();
        foreach (var reward in mission?.Rewards ?? [])
        {
            var item = ChestIconMap.Describe(reward.Id, reward.Value);
            rewardPrefab.Instantiate(gridLayout).ShowInfo(item.RewardIcon, TextOf(item));
        }
    }

    protected override void OnInjected() => ShowTier(PlayerAccountData!.Tier);

    protected override void OnEnabled()
    {
        if (PlayerAccountData is not null)
            ShowTier(PlayerAccountData.Tier);
        base.OnEnabled();
    }

    private static string TextOf(ChestRewardItemData item)
    {
        if (item.PrintedAmount == 0)
            return item.displayName ?? item.rewardID!;
        return item.fakeAmount > item.amount ? $"{item.amount} - {item.fakeAmount}" : $"{item.amount}";
    }
}

/// <summary>One line of the tier's chest.</summary>
public sealed class TierRewardView : Behaviour
{
    public Text textDisplayName = null!;
    public Image imageIcon = null!;

    public void ShowInfo(Sprite? sprite, string displayname)
    {
        (imageIcon.Sprite, imageIcon.Enabled, textDisplayName.Value) = (sprite, sprite is not null, displayname);
        SceneObject.SetActive(true);
    }
}
