namespace Thornmaw.Simulation;

/// <summary>On whose side a character may be to be struck.</summary>
[Flags]
public enum AllegencesMaskEnum
{
    None = 0,
    Allied = 1,
    Enemy = 2,
    Neutral = 4,
}
