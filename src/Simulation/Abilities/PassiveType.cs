namespace Thornmaw.Simulation;

/// <summary>What a status effect does to the character that carries it.</summary>
public enum PassiveType
{
    None = 0,
    Heal = 1,
    DOT = 2,
    SpeedMultiplier = 3,
}
