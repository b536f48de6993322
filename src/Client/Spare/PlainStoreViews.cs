using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A hero's tile, which is struck out when the hero is banned.</summary>
public sealed class BanDisplay : Behaviour
{
    public Image Icon = null!;
    public new Text Name = null!;
    public Button Button = null!;
    public Image BannedLine = null!;
    public SkinDataAsset? Hero;

    public void SetCharacterData(SkinDataAsset skin) =>
        (Name.Value, Icon.Sprite, Hero, Button.Interactable) = (skin.CatalogItem.DisplayName, skin.SkinSprite_256, skin, true);

    public void BanCharacter(bool on) => (BannedLine.Color, Button.Interactable) = (BannedLine.Color.WithAlpha(on ? 1 : 0), !on);
}

/// <summary>The parts of a panel on which heroes are banned.</summary>
public sealed class BanSelectPanel : Behaviour
{
    public Button? Filter;
    public SceneObject? BanElement;
    public Transform? CharacterGrid;
    public List<BanDisplay> Characters = [];
}

/// <summary>The parts of a starter pack's card.</summary>
public sealed class StarterPackView : Behaviour
{
    public Button? Button;
    public Text? PackTitle;
    public Image? Currency0Image;
    public Text? Currency0Info;
    public Text? ItemName;
    public Image? ItemImage;
    public Image? Currency1Image;
    public Text? Currency1Info;
    public Text? Price;
}

/// <summary>The parts of a pack's card.</summary>
public sealed class PurchaseItemView : Behaviour
{
    public Button? ItemButton;
    public Text? PackName;
    public Image? ItemImage;
    public Text? Cost;
}

/// <summary>Marks a panel of stat upgrades.</summary>
public sealed class StatUpgradePanel : Behaviour;

/// <summary>Keeps a button's face a little below the place of another object.</summary>
public sealed class ButtonClickerScript : Behaviour
{
    public Transform ParentTrans = null!;
    public Transform _myTrans = null!;

    protected override void OnFrame() => _myTrans.Position = ParentTrans.Position + new Vector3(0, -5, 0);
}
