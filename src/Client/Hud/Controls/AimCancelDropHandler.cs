using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Letting go of an aimed ability over this zone fires nothing. It is there only while one is held.</summary>
public sealed class AimCancelDropHandler : InputHandlerBase
{
    public CanvasGroup? zone;

    public override void ClearInput() { }

    public void ButtonEnter()
    {
        if (CanBePressed)
            manager!.SkillShotCanceling(true);
    }

    public void ButtonExit()
    {
        if (CanBePressed)
            manager!.SkillShotCanceling(false);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        MobaAbilityButtonsManager.PreviewAttackRange.AddListener(ShowZone);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        MobaAbilityButtonsManager.PreviewAttackRange.RemoveListener(ShowZone);
    }

    private void ShowZone(bool held, int ability) => manager?.SwapCanvas(zone, held && ability > 0);
}
