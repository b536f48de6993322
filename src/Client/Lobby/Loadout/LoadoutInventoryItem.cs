using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The tile of one item on a page of the loadout.</summary>
public sealed class LoadoutInventoryItem : Behaviour
{
    public Button ItemButton = null!;

    /// <summary>A highlight that only the tutorial switches.</summary>
    public SceneObject? Outer;

    public SceneObject? SelectedMark;
    public SceneObject? EquippedMark;

    /// <summary>The light behind the picture; an item that isn't owned has none.</summary>
    public SceneObject? Light;

    /// <summary>A tap selects or deselects the tile.</summary>
    public bool selectOnClick = true;

    /// <summary>When it is selected, it goes straight into the current slot.</summary>
    public bool equipOnClick = true;

    public BrakkaAction<LoadoutInventoryItem> OnInventoryItemClicked { get; } = new();

    public string ItemId => CatalogItem?.ItemId ?? "";
    public string ItemClass => CatalogItem?.ItemClass ?? "";

    public CatalogItem? CatalogItem
    {
        get;
        set
        {
            field = value;
            GetComponent<ICatalogItemUILoader>()?.LoadToUI(value);
        }
    }

    public bool Selected
    {
        get;
        set
        {
            field = value;
            SelectedMark?.SetActive(value);
        }
    }

    /// <summary>What isn't owned is dark, and can only be looked at.</summary>
    public bool IsOwned
    {
        get;
        set
        {
            field = value;
            Light?.SetActive(value);
        }
    }

    protected override void OnEnabled() => Listen(ItemButton.OnClick, () => OnInventoryItemClicked.Invoke(this));
}
