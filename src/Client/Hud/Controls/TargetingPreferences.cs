using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets the player choose whom the hero attacks first among several.</summary>
public sealed class TargetPriorityDropdown : Behaviour
{
    public const string PreferenceKey = "TargetPriority";

    private static readonly string[] Names = ["Closest", "Lowest Health", "Lowest Percent"];

    private Dropdown dropdown = null!;

    public void ValChanged(int targetTypeIndex)
    {
        Preferences.SetInt(PreferenceKey, targetTypeIndex);
        LocalInput.LocalTargetPrefsInput.ChangedTargetingMode = true;
        LocalInput.LocalTargetPrefsInput.TargetPriority = (TargetingPriority)targetTypeIndex;
    }

    protected override void OnFirstFrame()
    {
        dropdown = GetComponent<Dropdown>()!;
        var image = dropdown.Options.FirstOrDefault()?.Image;
        dropdown.ClearOptions();
        dropdown.Options.AddRange(Names.Select(name => new DropdownOption { Text = name, Image = image }));
        dropdown.SetWithoutNotify(Preferences.GetInt(PreferenceKey));
        dropdown.RefreshShownValue();
    }
}

/// <summary>Lets the player choose what the hero's pets attack.</summary>
public sealed class PetTargetPriorityDropdown : Behaviour
{
    public const string PreferenceKey = "PetTargetPriority";

    private Dropdown dropdown = null!;

    public void ValChanged(int petTargetPriorityIndex)
    {
        Preferences.SetInt(PreferenceKey, petTargetPriorityIndex);
        LocalInput.LocalTargetPrefsInput.ChangedTargetingMode = true;
        LocalInput.LocalTargetPrefsInput.PetTargetType = (CharacterType)(petTargetPriorityIndex + 1);
    }

    protected override void OnFirstFrame()
    {
        dropdown = GetComponent<Dropdown>()!;
        dropdown.SetWithoutNotify(Preferences.GetInt(PreferenceKey));
        dropdown.RefreshShownValue();
    }
}

/// <summary>A switch for one kind of target that the hero prefers. Pressing it again leaves the choice to the hero.</summary>
public sealed class TargetTypeButtonHandler : InputHandlerBase
{
    public Image? image;

    /// <summary>Shown while on.</summary>
    public Sprite? abilityActiveSprite;

    public InputTargetType inputType;

    public bool isOn { get; private set; }

    public override void ClearInput() { }

    public void ButtonClick()
    {
        if (IsInteractable)
            manager!.ChangeTargetType(isOn ? InputTargetType.Auto : inputType);
    }

    public void OnTargetTypeChange(InputTargetType type)
    {
        isOn = type == inputType;
        image!.OverrideSprite = isOn ? abilityActiveSprite : null;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        image = image.OrNothing() ?? GetComponent<Image>();
        if (manager == null || image == null)
        {
            Enabled = false;
            return;
        }
        manager.TargetTypeChanged.AddListener(OnTargetTypeChange);
        OnTargetTypeChange(manager.TargetType);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        manager.OrNothing()?.TargetTypeChanged.RemoveListener(OnTargetTypeChange);
    }
}
