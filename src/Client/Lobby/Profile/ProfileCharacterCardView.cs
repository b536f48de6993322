using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A skin that the player has played, and how that went.</summary>
public sealed class ProfileCharacterCardView : Behaviour, IuiLoader<TotalStats>
{
    public Image CharacterImage = null!;
    public RarityLight Background = null!;
    public Text SkinName = null!;
    public Text Games = null!;
    public Text Wins = null!;
    public Text KillRatio = null!;

    public void LoadToUI(TotalStats? totals)
    {
        if (totals?.Skin is not { } skin)
            return;
        (SkinName.Value, CharacterImage.Sprite) = (skin.CatalogItem.DisplayName, skin.storeCard);
        Background.Show(skin.SkinData.Rarity);
        (Games.Value, Wins.Value) = ($"{totals.Played}", $"{totals.Won}");
        KillRatio.Value = TotalStats.RatioText(TotalStats.GetKDRatio(totals.Kills, totals.Deaths, totals.Assists));
    }
}
