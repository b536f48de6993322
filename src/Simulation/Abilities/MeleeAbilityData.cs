namespace Thornmaw.Simulation;

/// <summary>A blow that lands on its target as soon as it has wound up.</summary>
public sealed class MeleeAbilityData : AbilityData
{
    public override AbilityType Type() => AbilityType.Melee;
}
