namespace Thornmaw.Client;

/// <summary>The button of the basic attack. One press keeps the hero attacking until it moves.</summary>
public sealed class BasicAbilityButtonHandler : AbilityButtonHandler
{
    public void ButtonDown()
    {
        if (!CanBePressed || manager!.InUpgradeMode)
            return;
        manager.SetAbilityInput(abilityIndex, true);
        manager.SetPreviewVisible(abilityIndex, true);
    }

    /// <summary>The press itself stays until a tick has taken it: a tap may be shorter than that.</summary>
    public void ButtonUp()
    {
        if (IsActiveAndEnabled)
            manager!.SetPreviewVisible(abilityIndex, false);
    }

    public override void ClearInput()
    {
        if (manager == null)
            return;
        manager.SetAbilityInput(abilityIndex, false);
        manager.SetPreviewVisible(abilityIndex, false);
    }
}
