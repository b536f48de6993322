using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The timing of an attack, in seconds: how long it winds up, strikes and recovers, and whether it holds its user still.</summary>
public struct AttackSequenceData
{
    /// <summary>The user stands still for <see cref="StopDuration"/>; an area that doesn't hold its user is centred on them when it triggers.</summary>
    public bool StopMovement;
    public FP StopDuration;
    public FP RampUpDuration;
    public FP AttackDuration;
    public FP RecoveryDuration;
}
