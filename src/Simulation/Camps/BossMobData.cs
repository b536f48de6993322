namespace Thornmaw.Simulation;

/// <summary>The wild boss in its lair.</summary>
public sealed class BossMobData : BaseCampMobData
{
    public AbilityDataLink[] SpecialAbilities = [];

    public override CharacterType Type() => CharacterType.Objective;

    public override CharacterSubType SubType() => CharacterSubType.BossMob;
}
