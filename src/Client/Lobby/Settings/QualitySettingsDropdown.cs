using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Lets the player choose how much work the graphics card gets.</summary>
public sealed class QualitySettingsDropdown : Behaviour
{
    private const string Preference = "QualitySettings";

    public static BrakkaAction<int> OnQualitySettingChanged { get; } = new();

    /// <summary>The level that the player has chosen; null while the game may choose it by itself.</summary>
    public static int? StoredLevel => Preferences.Has(Preference) ? Preferences.GetInt(Preference, Quality.Level) : null;

    /// <summary>Wired to the dropdown.</summary>
    public void ValChanged(int qualityIndex)
    {
        Quality.Level = qualityIndex;
        Preferences.SetInt(Preference, qualityIndex);
        OnQualitySettingChanged.Invoke(qualityIndex);
    }

    // The game may have lowered the level by itself since the settings were last open.
    protected override void OnEnabled()
    {
        var dropdown = GetComponent<Dropdown>()!;
        var image = dropdown.Options.FirstOrDefault()?.Image;
        dropdown.Options = [.. Quality.Names.Select(name => new DropdownOption { Text = name, Image = image })];
        dropdown.SetWithoutNotify(Quality.Level);
    }
}
