using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;
using Thornmaw.Services;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>Binds the server's catalogues to the data assets, and knows the map of each tier and the designers' missions.</summary>
public sealed class GameDataManager : DataAsset
{
    public MapAsset defaultMapAsset = null!;
    public MapDictionary TierMapAssets = new();
    public MapObjectivePointsDataAsset defaultMapConfigAsset = null!;
    public MapConfigDictionary TierMapConfigAssets = new();
    public List<CampaignDataAsset> Missions = [];

    /// <summary>One for each tier, in their order.</summary>
    public AchievementMission[] AchievementMissions = [];

    private readonly Dictionary<string, CatalogItem> _catalogItems = [];

    /// <summary>Resolves when the first catalogue has been bound.</summary>
    public Promise PromiseLoaded { get; } = new("Game data");

    public int MaxObjectiveTier => TierMapConfigAssets.Keys.Max();

    /// <summary>Every item received, by id.</summary>
    public IReadOnlyDictionary<string, CatalogItem> CatalogItems => _catalogItems;

    public IReadOnlyList<AbilityDataAsset> Abilities => Looks.Wrappers<AbilityDataAsset>();
    public IReadOnlyList<CharacterDataAsset> Characters => Looks.Wrappers<CharacterDataAsset>();

    /// <summary>The skins that the server offers. It may have withdrawn others, which only old matches still show.</summary>
    public IReadOnlyList<SkinDataAsset> Skins => [.. Looks.Wrappers<SkinDataAsset>().Where(static skin => skin.IsOffered)];

    public IReadOnlyList<KillstreakDataAsset> Killstreaks => Looks.Wrappers<KillstreakDataAsset>();

    /// <summary>The heroes themselves, without their other skins.</summary>
    public IReadOnlyList<HeroDataAsset> Heros => [.. Skins.Select(skin => skin.Hero).OfType<HeroDataAsset>().Distinct().OrderBy(hero => hero.Index)];

    public MapAsset GetTierMap(int tier) => TierMapAssets.TryGetValue(tier, out var map) ? map : defaultMapAsset;

    public MapObjectivePointsDataAsset GetTierMapConfig(int tier) => TierMapConfigAssets.TryGetValue(tier, out var layout) ? layout : defaultMapConfigAsset;

    public LockstepAsset? GetLockstepAssetByCatalogItem(string? itemId) => Looks.Wrapper(itemId) is ICatalogItem and LockstepAsset asset ? asset : null;

    public bool TryGetLockstepAssetByCatalog<T>(string? itemId, [NotNullWhen(true)] out T? asset) where T : LockstepAsset =>
        (asset = GetLockstepAssetByCatalogItem(itemId) as T) != null;

    /// <summary>Rebuilds the stats of all skins from their heroes', after a catalogue or a replay has changed these.</summary>
    public void BakeSkins()
    {
        foreach (var skin in Looks.Wrappers<SkinDataAsset>())
            SkipIfBroken(skin.Guid, skin.BakeStats);
    }

    public void OnGetCatalog(string? catalogName, CatalogResult result)
    {
        if (catalogName is null or "" or "VirtualGoods")
            return;
        foreach (var item in result.Catalog)
            SetCatalogData(item);
        if (catalogName == "Characters")
            BakeSkins();
        if (PromiseLoaded.IsPending)
            PromiseLoaded.Resolve();
    }

    protected override void OnLoaded()
    {
        var paid = ServerContent.ReadFile<List<ServerMission>>(Content.PathOf("server"), "missions.json").ToDictionary(mission => mission.Guid);
        foreach (var mission in AchievementMissions)
            mission.missionData.Rewards = paid.GetValueOrDefault(mission.guid)?.Rewards ?? [];
        foreach (var mission in Missions)
            mission.missionData.Rewards = paid.GetValueOrDefault(mission.Guid)?.Rewards ?? [];
    }

    private void SetCatalogData(CatalogItem item)
    {
        _catalogItems[item.ItemId] = item;
        if (GetLockstepAssetByCatalogItem(item.ItemId) is not (ICatalogItem bound and IJsonOverwritable values))
            return;
        bound.CatalogItem = item;
        SkipIfBroken(item.ItemId, () => values.JsonOverwrite(item.CustomData));
    }

    private static void SkipIfBroken(string itemId, Action merge)
    {
        try
        {
            merge();
        }
        catch (Exception fault) when (AssetSerializers.IsBadText(fault))
        {
            Log.Error($"The catalogue item '{itemId}' can't be read and keeps its former values: {fault.Message}");
        }
    }
}

/// <summary>Maps by tier.</summary>
public sealed class MapDictionary : SerializableDictionary<int, MapAsset>;

/// <summary>Layouts by tier.</summary>
public sealed class MapConfigDictionary : SerializableDictionary<int, MapObjectivePointsDataAsset>;
