using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a killstreak; one that the player lacks is grey and locked, and names the tier that gives it.</summary>
public sealed class KillstreakUILoader : CatalogItemUILoader
{
    public Image? killstreakPreview;
    public Image? killstreakLock;
    public Text? killstreakTier;

    /// <summary>Turns grey while the killstreak is locked.</summary>
    public Image? imageBackGround;

    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;

    /// <summary>0 when no tier gives the item.</summary>
    public int FindTier(string itemId) => TitleData.TierThatGives(itemId);

    protected override void LoadUI_Internal(CatalogItem? item)
    {
        var killstreak = GameDataManager.GetLockstepAssetByCatalogItem(item?.ItemId) as KillstreakDataAsset;
        killstreakPreview?.Sprite = killstreak?.killstreakPreview;
        killstreakPreview?.Enabled = killstreak != null || !hideWhenNull;

        var isLocked = item != null && !PlayerAccountData.Inventory.Has(item.ItemId);
        killstreakLock?.SceneObject.SetActive(isLocked);
        imageBackGround?.Grayness = isLocked ? 1 : 0;
        killstreakTier?.Value = isLocked ? $"UNLOCK AT {NameOfTier(TierThatUnlocks(item!.ItemId))} Tier" : "";
        base.LoadUI_Internal(item);
    }

    // Everybody starts in the first tier; its chest comes with the first promotion.
    private int TierThatUnlocks(string itemId) => FindTier(itemId) is var tier && tier == 1 ? 2 : tier;

    private string? NameOfTier(int tier) =>
        GameDataManager.AchievementMissions.FirstOrDefault(mission => mission.missionData.id == tier)?.missionData.MissionName;
}
