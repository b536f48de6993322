using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>An area that strikes everybody who is in it, or comes into it, while it lasts.</summary>
public sealed unsafe class AOEAbilityData : AbilityData
{
    public bool CanHitSelf;

    /// <summary>Set: the area begins at its user and reaches towards the aim. Clear: it is centred on the aimed point.</summary>
    public bool PinnedToCenter;
    public AOELevelBasedStatsData[]? AOELevelBasedStatsData;

    public override AbilityType Type() => AbilityType.AOE;

    public override void AbilityAction(Frame frame, Ability* ability, Character* target)
    {
        base.AbilityAction(frame, ability, target);
        ability->DynamicBody.Enabled = true;
        ability->AbilityResources.Timer = 0;
        if (AttackSequenceData.StopMovement)
            return;
        var sender = frame.GetCharacter(ability->Sender);
        if (sender != null)
            ability->Transform2D.Position = sender->Transform2D.Position;
    }

    public AOELevelBasedStatsData GetAOEStatsForLevel(Ability* ability) =>
        LevelTable.At(AOELevelBasedStatsData, ability->Level, default);
}

/// <summary>How long an area stays at one ability level.</summary>
public struct AOELevelBasedStatsData
{
    public FP DamageDuration;
}
