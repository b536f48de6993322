namespace Thornmaw.Client;

/// <summary>Enables a gamepad's previews while an ability that has to be aimed is held.</summary>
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
