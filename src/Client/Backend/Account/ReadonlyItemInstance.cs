using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>One owned item, as screens may read it.</summary>
public interface IReadonlyItemInstance
{
    string? Annotation { get; }
    IReadOnlyList<string>? BundleContents { get; }
    string? BundleParent { get; }
    string CatalogVersion { get; }
    IReadOnlyDictionary<string, string>? CustomData { get; }
    string DisplayName { get; }
    DateTime? Expiration { get; }
    string ItemClass { get; }
    string ItemId { get; }
    string ItemInstanceId { get; }
    DateTime? PurchaseDate { get; }
    int? RemainingUses { get; }
    string? UnitCurrency { get; }
    uint UnitPrice { get; }
    int? UsesIncrementedBy { get; }
}

/// <inheritdoc cref="IReadonlyItemInstance"/>
public sealed class ReadonlyItemInstance(ItemInstance item) : IReadonlyItemInstance
{
    public ItemInstance Item { get; } = item;

    public string? Annotation => Item.Annotation;
    public IReadOnlyList<string>? BundleContents => Item.BundleContents;
    public string? BundleParent => Item.BundleParent;
    public string CatalogVersion => Item.CatalogVersion;
    public IReadOnlyDictionary<string, string>? CustomData => Item.CustomData;
    public string DisplayName => Item.DisplayName;
    public DateTime? Expiration => Item.Expiration;
    public string ItemClass => Item.ItemClass;
    public string ItemId => Item.ItemId;
    public string ItemInstanceId => Item.ItemInstanceId;
    public DateTime? PurchaseDate => Item.PurchaseDate;
    public int? RemainingUses => Item.RemainingUses;
    public string? UnitCurrency => Item.UnitCurrency;
    public uint UnitPrice => Item.UnitPrice;
    public int? UsesIncrementedBy => Item.UsesIncrementedBy;
}
