using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Says that there is a point to spend, and opens the choice.</summary>
public sealed class UpgradeAvailibleButtonHandler : InputHandlerBase
{
    public override void ClearInput() { }

    public void ButtonClick()
    {
        if (CanBePressed && !manager!.InUpgradeMode)
            manager.OnUpdateReadyToUpgradeAbility();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnCharacterCanUpgrade>(CanUpgrade);
    }

    private void CanUpgrade(EventOnCharacterCanUpgrade raised)
    {
        if (ViewHelper.IsLocalPlayer(raised.Character))
            manager!.ShowAbilityUpgradeUI(true);
    }
}

/// <summary>Spends the point on one ability.</summary>
public sealed class UpgradeAbilityButtonHandler : InputHandlerBase
{
    [Stored] private int abilityIndex;

    public int AbilityIndex => abilityIndex;

    public override void ClearInput() { }

    public void ButtonOnClick()
    {
        if (IsInteractable && manager!.InUpgradeMode)
            manager.UseUpgradeAbility(abilityIndex);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpgradeShape.TakeClicksOnPicture(GetComponent<Selectable>()?.TargetGraphic as Image);
    }
}

/// <summary>Spends the point on one ability by a plain click.</summary>
public sealed class MobaAbilityUpgradeButton : Behaviour, IPointerClickHandler
{
    public int buttonNum;
    public MobaAbilityButtonsManager? manager;

    public void OnPointerClick(PointerEventData data)
    {
        if (manager!.InUpgradeMode)
            manager.UseUpgradeAbility(buttonNum);
    }

    protected override void OnEnabled()
    {
        manager = manager.OrNothing() ?? SceneObject.GetComponentInParent<MobaAbilityButtonsManager>();
        if (manager == null)
            Enabled = false;
    }

    protected override void OnFirstFrame() => UpgradeShape.TakeClicksOnPicture(GetComponent<Image>());
}

internal static class UpgradeShape
{
    /// <summary>Round buttons stand close together: their corners must not take each other's clicks.</summary>
    public static void TakeClicksOnPicture(Image? image)
    {
        if (image != null)
            image.AlphaHitThreshold = 0.5f;
    }
}
