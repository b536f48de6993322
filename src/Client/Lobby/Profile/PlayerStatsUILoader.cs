using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Shows the four bought stats, and marks those whose next rank is within reach. Every part is optional.</summary>
public sealed class PlayerStatsUILoader : Behaviour, IuiLoader<PlayerStats>
{
    public bool disableOnNull;
    public SceneObject? healthIndicator;
    public SceneObject? speedIndicator;
    public SceneObject? defenseIndicator;
    public SceneObject? attackIndicator;
    public SceneObject? upgradesIndicator;
    public Text? OptionalSpeed;
    public Text? OptionalHealth;
    public Text? OptionalAttack;
    public Text? OptionalArmor;

    public void LoadToUI(PlayerStats? ranks)
    {
        if (!this.ShowFor(ranks, disableOnNull))
            return;
        OptionalSpeed?.Value = $"{ranks.Speed}";
        OptionalHealth?.Value = $"{ranks.Health}";
        OptionalAttack?.Value = $"{ranks.Attack}";
        OptionalArmor?.Value = $"{ranks.Armor}";
    }

    /// <param name="prices">Without them nothing is marked.</param>
    public void MarkAffordable(PlayerStats ranks, ModTable? prices, int gold)
    {
        healthIndicator?.SetActive(ModTable.CanBuyMod(gold, prices?.healthTable, ranks.Health));
        speedIndicator?.SetActive(ModTable.CanBuyMod(gold, prices?.speedTable, ranks.Speed));
        attackIndicator?.SetActive(ModTable.CanBuyMod(gold, prices?.attackTable, ranks.Attack));
        defenseIndicator?.SetActive(ModTable.CanBuyMod(gold, prices?.armorTable, ranks.Armor));
        upgradesIndicator?.SetActive(prices?.CanBuyAllMod(gold, ranks) == true);
    }
}
