using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>One place of the loadout: empty, filled or locked.</summary>
public sealed class LoadoutInventoryDropSlot : Behaviour
{
    public Graphic backgroundImage = null!;
    public Button Button = null!;
    public SceneObject? SlotEmpty;
    public SceneObject? SlotItem;
    public SceneObject? SlotLocked;
    public Image? Icon;
    public Text? DisplayName;

    /// <summary>For the words of an emote.</summary>
    public Text? text;

    /// <summary>Says whether the item is equipped or only looked at.</summary>
    public Text? Status;

    private Routine? _flash;
    private Color _restingColor;

    public BrakkaAction<LoadoutInventoryDropSlot> OnClick { get; } = new();

    public string ItemId => CatalogItem?.ItemId ?? "";
    public string ItemClass => CatalogItem?.ItemClass ?? "";

    /// <summary>The entry of the loadout that this slot stands for, whatever it shows.</summary>
    public LoadoutConfigItem? Record { get; set; }

    public bool Locked
    {
        get;
        set
        {
            field = value;
            Redraw();
        }
    }

    public CatalogItem? CatalogItem
    {
        get;
        set
        {
            field = value;
            Icon?.Sprite = (Looks.Wrapper(value?.ItemId) as SkinDataAsset)?.storeCard ?? value.LoadPicture();
            DisplayName?.Value = value?.DisplayName ?? "";
            EmoteText.Show(text, value);
            Redraw();
        }
    }

    public void ChangeBackgroundColor(Color color) => backgroundImage.Color = _restingColor = color;

    /// <summary>Begins at the tint and fades back.</summary>
    public void FlashBackground(Color tint, float seconds)
    {
        StopRoutine(_flash);
        _flash = StartRoutine(Flash(tint, seconds));
    }

    protected override void OnCreated() => _restingColor = backgroundImage.Color;

    protected override void OnEnabled()
    {
        backgroundImage.Color = _restingColor;
        Listen(Button.OnClick, () => OnClick.Invoke(this));
    }

    private IEnumerator Flash(Color tint, float seconds)
    {
        var end = Clock.UnscaledNow + seconds;
        while (Clock.UnscaledNow < end)
        {
            backgroundImage.Color = Color.Lerp(_restingColor, tint, (float)(end - Clock.UnscaledNow) / seconds);
            yield return null;
        }
        backgroundImage.Color = _restingColor;
    }

    private void Redraw()
    {
        SlotLocked?.SetActive(Locked);
        SlotItem?.SetActive(!Locked && CatalogItem != null);
        SlotEmpty?.SetActive(!Locked && CatalogItem == null);
        Status?.Value = ItemId == Record?.ItemId ? "Equipped" : "Preview";
    }
}
