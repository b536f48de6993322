using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Letting go of an aimed ability over this zone cancels it, and so does a tap on the zone. It is there only while an ability is held.</summary>
public sealed class AimCancelDropHandler : InputHandlerBase
{
    /// <summary>Longer than a tap, so that the zone doesn't flash up at each of them.</summary>
    private const float SecondsUntilShown = 0.2f;

    public CanvasGroup? zone;

    private double _showsAt = double.PositiveInfinity;

    public override void ClearInput() { }

    /// <summary>A mouse that presses nothing doesn't count: while a key holds the ability, it passes here on its way to an enemy.</summary>
    public void ButtonEnter(BaseEventData pointer)
    {
        if (CanBePressed && pointer is not PointerEventData { PointerId: < 0, PointerPress: null })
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

    /// <summary>The zone works even before it shows, for players who know where it is.</summary>
    private void ShowZone(bool held, int ability)
    {
        var isOn = held && ability > 0;
        manager?.SwapCanvas(zone, isOn);
        zone?.Alpha = 0;
        _showsAt = isOn ? Clock.UnscaledNow + SecondsUntilShown : double.PositiveInfinity;
    }
}
