namespace Thornmaw.Simulation;

/// <summary>What a captured camp can grant.</summary>
public enum CampBoostType
{
    None = 0,
    AttackBoost = 1,
    SpawnPetBoost = 2,
    SpawnMineBoost = 3,
    HealthBoost = 4,
    SpeedBoost = 5,
    TameCampBoost = 6,
}
