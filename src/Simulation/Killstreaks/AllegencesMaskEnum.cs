namespace Thornmaw.Simulation;

/// <summary>On whose side a character has to be for a killstreak to affect it.</summary>
[Flags]
public enum AllegencesMaskEnum
{
    None = 0,
    Allied = 1,
    Enemy = 2,
    Neutral = 4,
}
