using System.Globalization;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>How rare a skin is. Players see other names for these levels: those of <see cref="RarityLight"/>.</summary>
public enum SkinRarity
{
    Default = 0,
    Common = 1,
    Uncommon = 2,
    Rare = 3,
    Legendary = 4,
}

/// <summary>How a list of skins is ordered and narrowed.</summary>
[Flags]
public enum SkinSortFilter
{
    None = 0,
    SkinName = 1,
    Owned = 2,
    ByClass = 4,
}

/// <summary>Picks the skins of one hero by its place in the list of heroes. Newer heroes have no name here.</summary>
public enum SkinClassFilter
{
    All = -1,
    carnotaurus = 0,
    dilophosaurus = 1,
    duskraptor = 2,
    pyro = 3,
    scientist = 4,
    tracker = 5,
}

/// <summary>A picture for each rarity.</summary>
[Storable]
public sealed class SkinRaritySprites
{
    public Sprite? Default;
    public Sprite? Common;
    public Sprite? Uncommon;
    public Sprite? Rare;
    public Sprite? Legendary;

    public Sprite? Of(int rarity) => (SkinRarity)rarity switch
    {
        SkinRarity.Default => Default,
        SkinRarity.Common => Common,
        SkinRarity.Uncommon => Uncommon,
        SkinRarity.Rare => Rare,
        SkinRarity.Legendary => Legendary,
        _ => null,
    };
}

/// <summary>The rules by which all screens find, order and decorate skins.</summary>
public sealed class SkinUtils : DataAsset
{
    public GameDataManager GameDataManager = null!;
    public SkinRaritySprites SkinRarityBackgroundSprites = new();
    public SkinRaritySprites SkinRarityButtonSprites = new();

    // The maximum values of the sliders on a skin's panel.
    public int MaxHealth;
    public int MaxSpeed;
    public int MaxAttack;
    public int MaxDefense;

    private SkinClassFilter _classFilter = SkinClassFilter.All;

    public static SkinUtils Instance { get; private set; } = null!;

    public string SkinClassFilterName => GameDataManager.Heros.ElementAtOrDefault((int)_classFilter)?.Guid ?? nameof(SkinClassFilter.All);

    public void SetSkinClassFilter(SkinClassFilter filter) => _classFilter = filter;

    /// <param name="sortFilter">Bits of <see cref="SkinSortFilter"/>; without any, all skins by hero and rarity.</param>
    public List<SkinDataAsset> GetFilteredSkinList(int sortFilter, GameDataManager gameData, PlayerAccountData account)
    {
        var filter = (SkinSortFilter)sortFilter;
        if (filter == SkinSortFilter.None)
            return [.. gameData.Skins.OrderBy(skin => skin.SkinData.heroId).ThenBy(skin => skin.SkinData.Rarity)];
        var ordered = filter.HasFlag(SkinSortFilter.SkinName)
            ? gameData.Skins.OrderBy(skin => skin.CatalogItem.DisplayName)
            : gameData.Skins.OrderBy(ReleaseOf);
        return [.. ordered
            .Where(skin => !filter.HasFlag(SkinSortFilter.Owned) || GetHasSkin(skin, account.Inventory))
            .Where(skin => !filter.HasFlag(SkinSortFilter.ByClass) || skin.CatalogItem.Tags.Contains(SkinClassFilterName))];
    }

    public bool GetHasSkin(SkinDataAsset skin, IUserInventory inventory) => inventory.Has(skin.CatalogItem.ItemId);

    public Sprite? GetRarityBackgroundSprite(int num) => SkinRarityBackgroundSprites.Of(num);

    public Sprite? GetRarityButtonSprite(int num) => SkinRarityButtonSprites.Of(num);

    public SkinDataAsset? GetSkinDataAssetBySkinId(string? skinId) =>
        GameDataManager.TryGetLockstepAssetByCatalog<SkinDataAsset>(skinId, out var skin) ? skin : null;

    public SkinDataAsset? GetSkinDataAssetFromClassIndexAndSkinIndex(int classIndex, int skinIndex) =>
        GameDataManager.Heros.ElementAtOrDefault(classIndex)?.Skins.ElementAtOrDefault(skinIndex);

    public Sprite? GetMapSprite_128(int classIndex, int skinIndex) => SkinOrError(classIndex, skinIndex)?.MapSprite_128;

    public Sprite? GetSkinSprite_128(int classIndex, int skinIndex) => SkinOrError(classIndex, skinIndex)?.SkinSprite_128;

    public Sprite? GetSkinSprite_256(int classIndex, int skinIndex) => SkinOrError(classIndex, skinIndex)?.SkinSprite_256;

    protected override void OnLoaded() => Instance = this;

    private static DateTime ReleaseOf(SkinDataAsset skin) =>
        DateTime.TryParse(skin.SkinData.ReleaseDate, CultureInfo.InvariantCulture, out var date) ? date : new DateTime(2018, 1, 1);

    private SkinDataAsset? SkinOrError(int classIndex, int skinIndex)
    {
        if (GameDataManager.Heros.ElementAtOrDefault(classIndex) == null)
            Log.Error($"HeroAsset for ({classIndex}) could not be found.");
        return GetSkinDataAssetFromClassIndexAndSkinIndex(classIndex, skinIndex);
    }
}
