using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A hero's name with the picture of one of its skins.</summary>
public sealed class CharacterDisplay : Behaviour
{
    public Image? Icon;
    public Text? NameText;
    public SceneObject? LockoutMask;

    public void SetCharacterData(HeroDataAsset hero, SkinDataAsset skin)
    {
        NameText?.Value = hero.CatalogItem.DisplayName;
        Icon?.Sprite = skin.SkinSprite_128;
    }

    public void SetLockout(bool isLocked) => LockoutMask?.SetActive(isLocked);
}

/// <summary>The name of one of a hero's skins.</summary>
public sealed class SkinDisplay : Behaviour
{
    public Text? NameText;

    public void SetCharacterData(HeroDataAsset hero, int num) => NameText?.Value = hero.Skins[num].CatalogItem.DisplayName;
}

/// <summary>The mark that says whether a killstreak is equipped.</summary>
public sealed class KillstreakElementView : Behaviour
{
    public Image? SelectedIcon;
    public Sprite? EnabledImg;
    public Sprite? DisabledImg;

    public void SetEquipped(bool isEquipped) => SelectedIcon?.Sprite = isEquipped ? EnabledImg : DisabledImg;
}
