using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The setting that switches the fog on and off.</summary>
public sealed class FogOfWarToggle : Behaviour
{
    public bool defaultEnabledValue = true;

    /// <summary>Wired to the switch.</summary>
    public void Toggle(bool on)
    {
        FogOfWar.Enabled = on;
        Preferences.SetInt(FOWHelper.Preference, on ? 1 : 0);
        FOWHelper.UpdateFOWAction.Invoke();
    }

    // The lowest quality has no fog.
    protected override void OnEnabled() => Listen(QualitySettingsDropdown.OnQualitySettingChanged, level =>
    {
        if (level == 0)
            GetComponent<Toggle>()?.IsOn = false;
    });

    protected override void OnFirstFrame()
    {
        // On a slow machine, the game may have lowered the quality to the lowest level by itself.
        var on = Preferences.GetInt(FOWHelper.Preference, defaultEnabledValue && Quality.Level > 0 ? 1 : 0) != 0;
        // A toggle raises no event when it is set to the value that it has already.
        if (GetComponent<Toggle>() is { } toggle && toggle.IsOn != on)
            toggle.IsOn = on;
        else
            Toggle(on);
    }
}
