using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A fatality: its timing, and what it gives to the killer.</summary>
[AssetRef, AssetLink]
public sealed class FatalityData : AssetObject
{
    /// <summary>The victim's death has an animation of its own.</summary>
    public bool specialDeathAnimation;

    public AttackSequenceData AttackSequenceData;

    /// <summary>Health for the killer when the move ends.</summary>
    public FP HealthGainedByFatality;
}
