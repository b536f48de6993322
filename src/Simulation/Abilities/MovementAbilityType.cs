namespace Thornmaw.Simulation;

/// <summary>How a movement ability carries its user: along the ground, or over what stands there.</summary>
public enum MovementAbilityType
{
    Charge = 0,
    Jump = 1,
}
