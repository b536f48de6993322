namespace Thornmaw.Simulation;

/// <summary>Whom a character prefers to attack.</summary>
public struct CharacterTargeting
{
    public TargetingPriority TargetingPriority;
    public InputTargetType InputTargetType;
    public CharacterType TargetType;
    public CharacterType PetTargetType;
}

/// <summary>How a character chooses between targets of one kind.</summary>
public enum TargetingPriority
{
    Closest = 0,
    LowestHealth = 1,
    LowestPercentHealth = 2,
}

/// <summary>What a player's attacks go for.</summary>
public enum InputTargetType
{
    Auto = 0,
    Hero = 1,
    Structure = 2,
}

/// <summary>The three broad kinds of characters.</summary>
public enum CharacterType
{
    Hero = 0,
    NonHero = 1,
    Objective = 2,
}

/// <summary>The narrow kinds of characters that aren't heroes.</summary>
public enum CharacterSubType
{
    None = 0,
    PetMob = 1,
    CampMob = 2,
    Protector = 3,
    BossMob = 4,
    Boss = 5,
    ShieldGenerator = 6,
    Gate = 7,
    Nexus = 8,
    HealthPot = 9,
}

/// <summary>The two teams. Creatures that fight for neither have none.</summary>
public enum Team
{
    None = 0,
    Blue = 1,
    Red = 2,
}

public static class TeamExtensions
{
    public static Team Opponent(this Team team) => team == Team.Blue ? Team.Red : Team.Blue;
}
