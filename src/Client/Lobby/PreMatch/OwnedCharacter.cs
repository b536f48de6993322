namespace Thornmaw.Client;

/// <summary>A skin that the player owns, and its card on the pre-match screen.</summary>
public sealed record OwnedCharacter(SkinDataAsset SkinDataAsset, SkinChoiceCard Card)
{
    public string ItemId => SkinDataAsset.CatalogItem.ItemId;
}
