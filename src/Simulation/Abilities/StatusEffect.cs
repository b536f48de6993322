using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>An effect that an ability leaves on whom it hits.</summary>
public struct StatusEffect
{
    public PassiveType Type;
    public FP Duration;
    public FP Value;

    /// <summary>Set: for characters of the sender's team. Clear: for everybody else.</summary>
    public bool IsFriendly;
}
