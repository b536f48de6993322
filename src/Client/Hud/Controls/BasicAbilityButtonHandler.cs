using System.Numerics;

namespace Thornmaw.Client;

/// <summary>
/// The button of the basic attack. One press keeps the hero attacking until it moves; while the button is held, the hero
/// attacks again whenever it stops.
/// </summary>
public sealed class BasicAbilityButtonHandler : AbilityButtonHandler
{
    private bool _isHeld;
    private bool _hasWalked;

    public override void ButtonDown()
    {
        if (!CanBePressed || manager!.IsChoosingUpgrade)
            return;
        (_isHeld, _hasWalked) = (true, false);
        manager.SetAbilityInput(abilityIndex, true);
        manager.SetPreviewVisible(abilityIndex, true);
    }

    /// <summary>Doesn't take the press back: a tap may be over before a tick has read it.</summary>
    public void ButtonUp()
    {
        _isHeld = false;
        if (IsActiveAndEnabled)
            manager!.SetPreviewVisible(abilityIndex, false);
    }

    public override void ClearInput()
    {
        _isHeld = false;
        if (manager == null)
            return;
        manager.SetAbilityInput(abilityIndex, false);
        manager.SetPreviewVisible(abilityIndex, false);
    }

    protected override void OnFrame()
    {
        var isWalking = manager!.MovementInput != Vector2.Zero;
        if (_isHeld && _hasWalked && !isWalking)
            manager.SetAbilityInput(abilityIndex, true);
        _hasWalked = isWalking;
    }
}
