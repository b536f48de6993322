using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A character's state in the match: health, life, effects and how it is being moved.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct CharacterStatus
{
    public InGameStats Stats;
    public FP Health;
    public FP Speed;
    public Team Team;
    public bool IsDead;

    /// <summary>Seconds until the character comes back.</summary>
    public FP RespawnTimer;

    /// <summary>Seconds until health begins to regenerate after damage.</summary>
    public FP HealthRegenTimer;

    public CharacterStatusEffect AttackStatusEffect;
    public CharacterStatusEffect HealthStatusEffect;
    public CharacterStatusEffect MovementStatusEffect;
    public bool BeingMovedByAbility;
    public bool BeingKnockedBack;
    public bool CannotBeAttacked;
    public bool InHealZone;
    public FPVector2 MoveInputDirection;

    /// <summary>The hero's place among its team's spawn points.</summary>
    public int SpawnNum;

    /// <summary>The seat whose input the hero reads.</summary>
    public int RuntimeIndex;

    public bool IsRealPlayer;
}
