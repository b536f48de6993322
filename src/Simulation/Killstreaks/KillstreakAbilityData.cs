using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>What a killstreak drops or fires. Its killstreak moves it and decides what it strikes.</summary>
[AssetLink]
public sealed unsafe class KillstreakAbilityData : AbilityData
{
    public FP Speed;
    public bool Homing;

    /// <summary>How far the blast reaches.</summary>
    public FP effectRadius;

    public override AbilityType Type() => AbilityType.Killstreak;

    public bool OnMoveTo3D(Frame frame, Ability* ability, FPVector3 targetPosition) =>
        AbilityDataExtentions.OnMoveTo3D(this, frame, ability, targetPosition, Speed);
}
