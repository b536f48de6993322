namespace Thornmaw.Simulation;

/// <summary>The ways in which an ability acts.</summary>
public enum AbilityType
{
    Melee = 0,
    Projectile = 1,
    AOE = 2,
    Movement = 3,
    Killstreak = 4,
}
