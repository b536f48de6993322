using System.Globalization;

namespace Thornmaw.Services;

/// <summary>The one source of names, descriptions, pictures and tags: goods.json for all that can be owned, abilities.json for abilities.</summary>
public sealed class CatalogueTexts
{
    private readonly Dictionary<string, CatalogItem> _items;

    /// <param name="folder">Where the server's content stands.</param>
    public CatalogueTexts(string folder) => _items = ((string[])["goods.json", "abilities.json"])
        .SelectMany(file => ServerContent.ReadItems(folder, file))
        .ToDictionary(item => item.ItemId);

    /// <summary>A new record for an asset.</summary>
    /// <param name="title">The name to use when the files have no texts for the item; null makes one from its id.</param>
    public CatalogItem Describe(string itemId, string? title = null)
    {
        if (!_items.TryGetValue(itemId, out var known))
            return new() { ItemId = itemId, DisplayName = title ?? Spell(itemId) };
        return new()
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

    private static string Spell(string itemId) => CultureInfo.InvariantCulture.TextInfo.ToTitleCase(itemId.Replace('-', ' '));
}
