namespace Thornmaw.Simulation;

/// <summary>What one type of boost does to the character that it is granted to.</summary>
public unsafe interface ICampBoost
{
    void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData);

    static ICampBoost Of(CampBoostType type) => type switch
    {
        CampBoostType.AttackBoost => CampAttackBoost.AttackBoost,
        CampBoostType.SpawnPetBoost => CampSpawnPetBoost.SpawnPetBoost,
        CampBoostType.SpawnMineBoost => CampSpawnMineBoost.SpawnMineBoost,
        CampBoostType.HealthBoost => CampHealthBoost.HealthBoost,
        CampBoostType.SpeedBoost => CampSpeedBoost.SpeedBoost,
        CampBoostType.TameCampBoost => CampTameBoost.TameCampBoost,
        _ => EmptyCampBoost.EmptyBoost,
    };
}
