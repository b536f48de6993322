using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One rank of a stat. Pressing it buys that rank and all that are missing before it.</summary>
public sealed class UpgradeButtonData : Behaviour
{
    public Button Button = null!;
    public Text AmountText = null!;
    public Text CostText = null!;
    public SceneObject Coin = null!;
    public SceneObject OwnedMark = null!;
    public Color AfforableTextColor = Color.White;
    public Color UnafforableTextColor = Color.White;
    public Color PurchasedTextColor = Color.White;

    /// <summary>Ranks that a press buys.</summary>
    public int upgradeAmountNumber { get; private set; }

    /// <summary>Gold for all of them.</summary>
    public int upgradeCostNumber { get; private set; }

    public void SetOffer(int ranks, int cost, bool isAffordable)
    {
        (upgradeAmountNumber, upgradeCostNumber) = (ranks, cost);
        (AmountText.Value, CostText.Value) = ($"+{ranks}", $"{cost}");
        CostText.Color = isAffordable ? AfforableTextColor : UnafforableTextColor;
        AmountText.Color = Color.White.WithAlpha(isAffordable ? 1 : 0.45f);
        Show(isOwned: false, isAffordable);
    }

    public void SetAsPurchased()
    {
        (upgradeAmountNumber, upgradeCostNumber) = (0, 0);
        (AmountText.Value, CostText.Value, CostText.Color) = ("", "OWNED", PurchasedTextColor);
        Show(isOwned: true, isClickable: false);
    }

    private void Show(bool isOwned, bool isClickable)
    {
        OwnedMark.SetActive(isOwned);
        Coin.SetActive(!isOwned);
        Button.Interactable = isClickable;
    }
}
