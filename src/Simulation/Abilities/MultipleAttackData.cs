using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A follow-up that starts together with another ability and winds up later.</summary>
public struct MultipleAttackData
{
    public AbilityDataLink AbilityData;
    public FP ActivationDelay;
}
