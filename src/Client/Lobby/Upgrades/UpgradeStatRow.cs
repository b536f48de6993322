using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>One stat on the upgrade screen: its value, and the ranks of the present level.</summary>
public sealed class UpgradeStatRow : Behaviour
{
    public UpgradeableStatType StatType;
    public Text StatText = null!;
    public SliderGlide Progress = null!;

    /// <summary>From left to right.</summary>
    public UpgradeButtonData[] UpgradeButtonsSorted = [];

    public AudioSource CompleteSound = null!;

    /// <summary>Ranks of this level that are bought.</summary>
    public int NumPurchasedStats { get; private set; }

    /// <summary>Gold for the rest of them.</summary>
    public int PurchaseAllCost { get; private set; }

    public int RanksLeft => UpgradeButtonsSorted.Length - NumPurchasedStats;

    /// <param name="options">The ranks of this level; none when the highest has been reached.</param>
    public void UpdateRow(int value, ModOption[] options, int gold, UpgradeStatsState state)
    {
        StatText.Value = value == 0 ? "0" : $"+{value}";
        var left = options.Where(option => option.Amount > value).ToArray();
        NumPurchasedStats = Math.Max(0, UpgradeButtonsSorted.Length - left.Length);
        PurchaseAllCost = 0;
        foreach (var (index, button) in UpgradeButtonsSorted.Index())
        {
            if (index < NumPurchasedStats)
            {
                button.SetAsPurchased();
                continue;
            }
            PurchaseAllCost += left[index - NumPurchasedStats].Cost;
            button.SetOffer(index - NumPurchasedStats + 1, PurchaseAllCost, PurchaseAllCost <= gold);
        }
        if (state == UpgradeStatsState.JustLeveledUp)
            Progress.JumpTo(NumPurchasedStats);
        else
            Progress.GlideTo(NumPurchasedStats);
    }
}
