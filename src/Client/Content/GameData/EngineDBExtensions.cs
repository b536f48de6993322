using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Converts between asset links and ids of catalogue items; null for assets that no catalogue has.</summary>
public static class EngineDBExtensions
{
    public static string? GetItemID<TLink>(this TLink link) where TLink : struct, IAssetLink => (Looks.Wrapper(link.Guid) as ICatalogItem)?.CatalogItem.ItemId;

    public static string? GetCatalogItemGuid(string itemId) => GetCatalogItemGuid<LockstepAsset>(itemId);

    public static string? GetCatalogItemGuid<T>(string itemId) where T : LockstepAsset => Looks.Wrapper(itemId) is T asset and ICatalogItem ? asset.Guid : null;

    /// <summary>Null when the item names no picture, or one that the game doesn't have.</summary>
    public static Sprite? LoadPicture(this CatalogItem? item) => item == null ? null : ResourceLoaderService.Load<Sprite>(item.ItemImageUrl);
}
