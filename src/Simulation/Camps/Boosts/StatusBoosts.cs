namespace Thornmaw.Simulation;

/// <summary>Strengthens a character's attacks for a while.</summary>
public sealed unsafe class CampAttackBoost : ICampBoost
{
    public static readonly CampAttackBoost AttackBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData) =>
        target->CharacterStatus.AttackStatusEffect = boostData.ToEffect(sender);
}

/// <summary>Changes health at once or bit by bit; a negative value heals.</summary>
public sealed unsafe class CampHealthBoost : ICampBoost
{
    public static readonly CampHealthBoost HealthBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData)
    {
        if (boostData.duration <= 0)
            target->CharacterData.CharacterDamaged(frame, target, EntityRefCharacter.None, boostData.value, null, ignoreArmor: true);
        else
            target->CharacterStatus.HealthStatusEffect = boostData.ToEffect(sender);
    }
}

/// <summary>Makes a character faster for a while.</summary>
public sealed unsafe class CampSpeedBoost : ICampBoost
{
    public static readonly CampSpeedBoost SpeedBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData) =>
        target->CharacterStatus.MovementStatusEffect = boostData.ToEffect(sender);
}

/// <summary>A boost that the client shows but that changes nothing in the match.</summary>
public sealed unsafe class CampSpawnMineBoost : ICampBoost
{
    public static readonly CampSpawnMineBoost SpawnMineBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData)
    {
    }
}

/// <summary>Grants nothing.</summary>
public sealed unsafe class EmptyCampBoost : ICampBoost
{
    public static readonly EmptyCampBoost EmptyBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData)
    {
    }
}

internal static unsafe class BoostEffect
{
    public static CharacterStatusEffect ToEffect(this in CampBoostData boost, Camp* sender) =>
        new() { Value = boost.value, Duration = boost.duration, Sender = sender->EntityRef };
}
