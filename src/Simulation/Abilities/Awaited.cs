using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Stand in until the classes of these names come to their own folders; then this file goes.

/// <summary>One ability of a character.</summary>
[AssetRef, AssetLink]
public abstract class AbilityData : AssetObject
{
    public AttackSequenceData AttackSequenceData;
    public FatalityDataLink Fatality;
}

/// <summary>A killstreak's projectile.</summary>
[AssetLink]
public sealed class KillstreakAbilityData : AbilityData;

/// <summary>The timing of an attack.</summary>
public struct AttackSequenceData
{
    public bool StopMovement;
    public FP StopDuration;
    public FP RampUpDuration;
    public FP AttackDuration;
    public FP RecoveryDuration;
}

/// <summary>One kind of camp.</summary>
[AssetRef, AssetLink]
public abstract class CampData : AssetObject;

/// <summary>What a camp grants.</summary>
public struct CampBoostData;

/// <summary>One kind of killstreak.</summary>
[AssetRef, AssetLink]
public abstract class KillstreakData : AssetObject;

/// <summary>Structures.</summary>
public sealed class ObjectivesSystem : AwaitedSystem;

/// <summary>Camps.</summary>
public sealed class CampSystem : AwaitedSystem;

/// <summary>Abilities.</summary>
public sealed class AbilitySystem : AwaitedSystem;

/// <summary>Killstreaks.</summary>
public sealed class KillstreakSystem : AwaitedSystem;
