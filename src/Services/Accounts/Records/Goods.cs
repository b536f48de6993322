namespace Thornmaw.Services;

/// <summary>An entry of a catalogue: something to own, or the values of a hero, ability, camp or killstreak.</summary>
public sealed class CatalogItem
{
    public string ItemId { get; set; } = "";
    public string ItemClass { get; set; } = "";
    public string CatalogVersion { get; set; } = "";
    public string DisplayName { get; set; } = "";
    public string Description { get; set; } = "";
    public string ItemImageUrl { get; set; } = "";
    public string? CustomData { get; set; }
    public List<string> Tags { get; set; } = [];
    public bool CanBecomeCharacter { get; set; }
    public bool IsLimitedEdition { get; set; }
    public bool IsStackable { get; set; }
    public bool IsTradable { get; set; }
    public ItemBundle? Bundle { get; set; }
}

/// <summary>What an item turns into when it is granted.</summary>
public sealed class ItemBundle
{
    public List<string> BundledItems { get; set; } = [];
    public List<string> BundledResultTables { get; set; } = [];
    public Dictionary<string, uint> BundledVirtualCurrencies { get; set; } = [];
}

public sealed class CatalogRequest
{
    public string CatalogVersion { get; set; } = "";
}

public sealed class CatalogResult
{
    public List<CatalogItem> Catalog { get; set; } = [];
}

public sealed class StoreRequest
{
    public string StoreId { get; set; } = "";
}

public sealed class StoreResult
{
    public string StoreId { get; set; } = "";
    public List<StoreItem> Store { get; set; } = [];
}

public sealed class StoreItem
{
    public string ItemId { get; set; } = "";
    public Dictionary<string, uint> VirtualCurrencyPrices { get; set; } = [];
    public string? CustomData { get; set; }
}

public sealed class PurchaseRequest
{
    public string ItemId { get; set; } = "";
    public string StoreId { get; set; } = "";
    public string VirtualCurrency { get; set; } = "";
    public int Price { get; set; }
}

public sealed class PurchaseResult
{
    public List<ItemInstance> Items { get; set; } = [];
}

public sealed class InventoryResult
{
    public List<ItemInstance> Inventory { get; set; } = [];
    public Dictionary<string, int> VirtualCurrency { get; set; } = [];
}

/// <summary>One thing that a player owns.</summary>
public sealed class ItemInstance
{
    public string ItemId { get; set; } = "";
    public string ItemInstanceId { get; set; } = "";
    public string ItemClass { get; set; } = "";
    public string DisplayName { get; set; } = "";
    public string CatalogVersion { get; set; } = "";
    public string? Annotation { get; set; }
    public List<string>? BundleContents { get; set; }
    public string? BundleParent { get; set; }
    public Dictionary<string, string>? CustomData { get; set; }
    public DateTime? Expiration { get; set; }
    public DateTime? PurchaseDate { get; set; }
    public int? RemainingUses { get; set; }
    public string? UnitCurrency { get; set; }
    public uint UnitPrice { get; set; }
    public int? UsesIncrementedBy { get; set; }
}
