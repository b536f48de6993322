using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Lets the player choose how much work the graphics card gets.</summary>
public sealed class QualitySettingsDropdown : Behaviour
{
    private const string Preference = "QualitySettings";

    public static BrakkaAction<int> OnQualitySettingChanged { get; } = new();

    /// <summary>Nothing until the player has chosen. The window opens with it, and then no longer lowers it by itself.</summary>
    public static int? StoredLevel => Preferences.Has(Preference) ? Preferences.GetInt(Preference, Quality.Level) : null;

    /// <summary>Wired to the dropdown.</summary>
    public void ValChanged(int qualityIndex)
    {
        Quality.Level = qualityIndex;
        Preferences.SetInt(Preference, qualityIndex);
        OnQualitySettingChanged.Invoke(qualityIndex);
    }

    // The window may have lowered the level since the settings were last open.
    protected override void OnEnabled()
    {
        var dropdown = GetComponent<Dropdown>()!;
        var image = dropdown.Options.FirstOrDefault()?.Image;
        dropdown.Options = [.. Quality.Names.Select(name => new DropdownOption { Text = name, Image = image })];
        dropdown.SetWithoutNotify(Quality.Level);
    }
}
