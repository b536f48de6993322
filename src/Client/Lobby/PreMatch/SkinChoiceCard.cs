using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One of the skins that the player can take into the match.</summary>
public sealed class SkinChoiceCard : Behaviour
{
    public Button Button = null!;
    public Image Picture = null!;
    public Text SkinName = null!;
    public RarityLight Rarity = null!;
    public SceneObject Chosen = null!;

    /// <summary>Says that somebody else in the group wears the skin.</summary>
    public SceneObject Taken = null!;

    public void Show(SkinDataAsset skin)
    {
        Picture.Sprite = skin.SkinSprite_256;
        SkinName.Value = skin.CatalogItem.DisplayName ?? "";
        Rarity.Show(skin.SkinData.Rarity);
    }

    public void Mark(bool isChosen, bool isTaken)
    {
        Chosen.SetActive(isChosen && !isTaken);
        Taken.SetActive(isTaken);
    }
}
