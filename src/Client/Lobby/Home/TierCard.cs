using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The player's tier on the home screen, and how far it is to the next.</summary>
public sealed class TierCard : Behaviour
{
    public Image Badge = null!;
    public Text Title = null!;
    public Slider RatingBar = null!;
    public Text RatingText = null!;

    /// <summary>Hides the card for a tier that has no mission or no row in the table.</summary>
    public void SetupAchievementMission(AchievementMission? mission, TierTable? tier, PlayerAccountData account)
    {
        SceneObject.SetActive(mission is not null && tier is not null);
        if (mission is null || tier is null)
            return;
        Badge.OverrideSprite = ResourceLoaderService.Load<Sprite>(tier.RankBadge);
        Title.Value = $"Tier {tier.Tier} · {tier.Title}";
        RatingBar.Value = (float)(account.ELO - tier.Demote) / Math.Max(1, tier.Promote - tier.Demote);
        RatingText.Value = account.ELO < tier.Promote ? $"{account.ELO}/{tier.Promote}" : $"{account.ELO}";
    }
}
