using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The stages of a level-up on the upgrade screen.</summary>
public enum UpgradeStatsState
{
    ReadyForInput,

    /// <summary>The last rank of the level has been pressed, and the server has not confirmed it yet.</summary>
    PendingLevelUp,

    /// <summary>The progress bars jump back to the new level's values.</summary>
    JustLeveledUp,
}

/// <summary>The screen on which gold buys the ranks that every hero carries into a match.</summary>
public sealed class UpgradeStatsView : WindowView
{
    /// <summary>Health, speed, attack, armour.</summary>
    public UpgradeStatRow[] Rows = [];

    public Button ContinueButton = null!;
    public Button UpgradeAllButton = null!;
    public Text UpgradeAllLabel = null!;
    public Text UpgradeAllCostText = null!;

    /// <summary>Says how far the next level is, or why not everything can be bought.</summary>
    public Text UpgradeAllHint = null!;

    public Button CloseButton = null!;
    public Button GoldButton = null!;
    public InterpelatedTextCounter GoldCounter = null!;
    public Text LevelText = null!;
    public Text LevelProgressText = null!;

    /// <summary>Says what the next level brings.</summary>
    public Text LevelPromise = null!;

    public SliderGlide LevelProgress = null!;
    public SceneObject NetworkActivity = null!;
    public SceneObject ChestPicture = null!;
    public SceneObject FlatChestPicture = null!;
    public ChestRarity levelUpChestType = ChestRarity.Green;
    public AudioClip OpenSound = null!;
    public AudioClip CloseSound = null!;
    public AudioSource uniqueUpgradeButton = null!;

    /// <summary>Presses less than this many seconds apart are sent in one request.</summary>
    public float InputTimeoutBeforeCloudscript = 1;

    public string sceneToContinueTo = "Menu";

    public UpgradeStatsState State { get; set; }

    public int UpgradeAllCost => Rows.Sum(static row => row.PurchaseAllCost);

    // "Continue" stays enabled meanwhile, because the selection rests on it after a purchase.
    public void SetPendingUIVisible(bool visible) => NetworkActivity.SetActive(visible);

    /// <summary>Shows what follows from the rows: the progress of the level, and the price of the rest of it.</summary>
    public void ShowLevel(int level, int gold)
    {
        var (bought, left) = (Rows.Sum(static row => row.NumPurchasedStats), Rows.Sum(static row => row.RanksLeft));
        (LevelText.Value, LevelProgressText.Value) = ($"{level}", $"{bought}/{bought + left}");
        if (State == UpgradeStatsState.JustLeveledUp)
            LevelProgress.JumpTo((float)bought / (bought + left));
        else
            LevelProgress.GlideTo((float)bought / (bought + left));

        UpgradeAllButton.Interactable = left > 0 && gold >= UpgradeAllCost;
        UpgradeAllLabel.Color = UpgradeAllCostText.Color = Theme.Current.Color(UpgradeAllButton.Interactable ? "Bark" : "Mist");
        UpgradeAllCostText.Value = $"{UpgradeAllCost:N0}";
        var isComplete = left == 0 && State == UpgradeStatsState.ReadyForInput;
        LevelPromise.Value = isComplete ? "This is the highest level." : "Buy every rank to reach the next level and open this chest.";
        UpgradeAllHint.Value = left == 0 ? (isComplete ? "Every rank is yours." : "Level complete!")
            : gold < UpgradeAllCost ? $"{UpgradeAllCost - gold:N0} more gold buys the whole level. Battles and chests bring it."
            : "You have enough gold for the whole level.";
    }
}
