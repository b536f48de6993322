using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The switch for saving energy: fewer frames, and a screen that may go dark.</summary>
public sealed class BatterySaverToggle : Behaviour
{
    public const string SAVE_PATH = "BatterySave";
    private const bool defaultEnabledValue = false;
    private Toggle? uiToggle;

    public static bool BatterySaveOn
    {
        get => Preferences.GetInt(SAVE_PATH, defaultEnabledValue ? 1 : 0) == 1;
        set
        {
            if (value == BatterySaveOn)
                return;
            Preferences.SetInt(SAVE_PATH, value ? 1 : 0);
            Apply();
        }
    }

    /// <summary>Brings window and screen in line with what is stored. The program does so once when it starts.</summary>
    public static void Apply() => (Application.TargetFrameRate, Application.KeepScreenOn) = BatterySaveOn ? (30, false) : (60, true);

    /// <summary>Wired to the switch.</summary>
    public void Toggle(bool on)
    {
        BatterySaveOn = on;
        uiToggle?.SetWithoutNotify(on);
    }

    protected override void OnFirstFrame()
    {
        uiToggle = GetComponent<Toggle>();
        uiToggle?.SetWithoutNotify(BatterySaveOn);
        Apply();
    }
}
