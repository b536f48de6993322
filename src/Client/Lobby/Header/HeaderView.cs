using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The top of the menu: who plays, how far they have come, and what they own.</summary>
public sealed class HeaderView : WindowView
{
    public Text DisplayName = null!;

    /// <summary>The head of the hero in the loadout.</summary>
    public Image Portrait = null!;

    public Button Settings = null!;
    public Button GoldButton = null!;
    public Button GemsButton = null!;
    public Button KeysButton = null!;
    public Button Profile = null!;
    public Button UpgradeShortcut = null!;
    public Button loadoutButton = null!;
    public InterpelatedTextCounter GoldTextCounter = null!;
    public InterpelatedTextCounter GemsTextCounter = null!;
    public InterpelatedTextCounter KeysTextCounter = null!;
    public InterpelatedTextCounter LevelTextCounter = null!;
    public InterpelatedTextCounter TierTextCounter = null!;
    public SceneObject NetLockoutIcon = null!;
    public SceneObject NetLockAnimation = null!;
    public Text NetLockoutText = null!;
    public Image BatteryLevel = null!;

    /// <summary>The part of this level's upgrades that has been bought.</summary>
    public Slider XPSlider = null!;

    /// <summary>How far the player's gold would fill <see cref="XPSlider"/>. Optional, as buying a hero lowers it.</summary>
    public Slider? UpgradeableSlider;

    // These two shimmer while the gold is enough for the whole level; the first, on the bar, is optional.
    public SceneObject? XPSliderParticleSystem;
    public SceneObject UpgradeShortcutParticleSystem = null!;
    public SceneObject upgradesIndicator = null!;

    static HeaderView() => GameLoop.WasReset += static () => NetLockActive = true;

    /// <summary>Whether screens refuse actions: while a replay or mission is being started, and until a header exists.</summary>
    public static bool NetLockActive { get; private set; } = true;

    public void SetNetLockActive(bool value)
    {
        NetLockActive = value;
        if (!NetLockoutText.IsAlive())
            return;
        NetLockoutText.Value = "";
        NetLockoutText.SceneObject.SetActive(false);
        NetLockoutIcon.SetActive(value);
        NetLockAnimation.SetActive(value);
    }

    public void SetNetLockText(string text)
    {
        NetLockoutText.Value = text;
        NetLockoutText.SceneObject.SetActive(true);
    }
}
