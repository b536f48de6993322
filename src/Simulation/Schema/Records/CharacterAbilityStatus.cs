using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Cooldowns, locks and levels of a character's abilities: slot 0 is the basic attack, 1 and 2 are special.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct CharacterAbilityStatus
{
    public const int SpecialAbilityCooldownTimersSize = 2;
    public const int SpecialAbilityLockedSize = 2;
    public const int AbilityLevelsSize = 3;

    public FP BasicAbilityCooldownTimer;
    public InlineArray2<FP> SpecialAbilityCooldownTimers;
    public InlineArray2<bool> SpecialAbilityLocked;

    /// <summary>Levels of the three slots; -1 for a special ability that isn't learned yet.</summary>
    public InlineArray3<int> AbilityLevels;

    public bool AbilityLockingMovement;
    public bool AbilityUseLocked;
    public FP MovementLockTimer;
    public FP AbilityUseLockedTimer;
}
