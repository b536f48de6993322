namespace Thornmaw.Services;

/// <summary>The one source of names, descriptions, pictures and tags: goods.json for all that can be owned, abilities.json for abilities.</summary>
public sealed class CatalogueTexts
{
    private readonly Dictionary<string, CatalogItem> _items;

    /// <param name="folder">Where the server's content stands.</param>
    public CatalogueTexts(string folder) => _items = ((string[])["goods.json", "abilities.json"])
        .SelectMany(file => ServerContent.ReadItems(folder, file))
        .ToDictionary(item => item.ItemId);

    /// <summary>A new record for an asset. What players never read about goes by its id.</summary>
    public CatalogItem Describe(string itemId) => _items.GetValueOrDefault(itemId) is not { } known ? new() { ItemId = itemId, DisplayName = itemId } : new()
    {
        ItemId = itemId,
        ItemClass = known.ItemClass,
        DisplayName = known.DisplayName,
        Description = known.Description,
        ItemImageUrl = known.ItemImageUrl,
        CustomData = known.CustomData,
        Tags = [.. known.Tags],
    };
}
