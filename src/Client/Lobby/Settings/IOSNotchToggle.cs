using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The switch that reserves room for a notch in the screen.</summary>
public sealed class IOSNotchToggle : View
{
    private const string Preference = "iOSNotchOffset";

    public static bool DefaultEnabledValue => Devices.HasNotch;

    public static bool StoredValue => Preferences.GetInt(Preference, DefaultEnabledValue ? 1 : 0) == 1;

    [Inject] public SettingsScreenState SettingsScreenState { get; set; } = null!;

    /// <summary>Wired to the switch.</summary>
    public void Toggle(bool on)
    {
        whenLoaded.CatchAndDone(() => SettingsScreenState.NotchState = on);
        Preferences.SetInt(Preference, on ? 1 : 0);
        GetComponent<Toggle>()?.SetWithoutNotify(on);
    }

    /// <summary>Changes the state without storing it.</summary>
    public void UpdateNotch(int value) => SettingsScreenState.NotchState = value != 0;

    protected override void OnFirstFrame() => Toggle(StoredValue);
}
