using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Letting go of an aimed ability over this zone fires nothing. It is there only while one is held.</summary>
public sealed class AimCancelDropHandler : InputHandlerBase
{
    /// <summary>A tap is over by then. The zone would flash up at each of them.</summary>
    private const float SecondsUntilShown = 0.2f;

    public CanvasGroup? zone;

    private double _showsAt = double.PositiveInfinity;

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

    protected override void OnFrame()
    {
        if (Clock.UnscaledNow < _showsAt)
            return;
        _showsAt = double.PositiveInfinity;
        zone!.Alpha = 1;
    }

    /// <summary>It works at once: whoever knows the place is there before it shows.</summary>
    private void ShowZone(bool held, int ability)
    {
        var isOn = held && ability > 0;
        manager?.SwapCanvas(zone, isOn);
        zone?.Alpha = 0;
        _showsAt = isOn ? Clock.UnscaledNow + SecondsUntilShown : double.PositiveInfinity;
    }
}
