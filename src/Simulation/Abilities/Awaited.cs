using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Stand in until the classes of these names come to their own folders; then this file goes.

/// <summary>A killstreak's projectile.</summary>
[AssetLink]
public sealed class KillstreakAbilityData : AbilityData
{
    public override AbilityType Type() => AbilityType.Killstreak;
}

/// <summary>One kind of killstreak.</summary>
[AssetRef, AssetLink]
public abstract class KillstreakData : AssetObject;

/// <summary>Abilities.</summary>
public sealed class AbilitySystem : AwaitedSystem;

/// <summary>Killstreaks.</summary>
public sealed class KillstreakSystem : AwaitedSystem;
