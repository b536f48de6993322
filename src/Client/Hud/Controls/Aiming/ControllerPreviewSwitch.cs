namespace Thornmaw.Client;

/// <summary>Wakes the previews of a gamepad while an ability is held that has to be aimed.</summary>
public sealed class ControllerPreviewSwitch : MobaPreviewBase
{
    public MobaPreviewControllerDirection arrow = null!;
    public MobaPreviewControllerCursor cursor = null!;

    protected override void OnEnabled() => Listen(MobaAbilityButtonsManager.PreviewAttackRange, PreviewAttackRange);

    private void PreviewAttackRange(bool held, int attackNum)
    {
        var range = GetLevelStats(attackNum).Range.AsFloat;
        cursor.maxRange = range;
        arrow.Enabled = cursor.Enabled = held && attackNum > 0 && range > 0 && GetAbilityData(attackNum) is { Skillshot: true };
    }
}
