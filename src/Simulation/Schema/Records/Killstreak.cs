using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A seat's killstreak, charging or running, for the whole match.</summary>
[EntityRecord(8, HashSeed = 59, Permanent = true)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Killstreak
{
    public Entity _entity;
    public Transform3D Transform3D;
    public AssetRefEntityPrefab Prefab;
    public EntityRef owner;
    public AssetRefKillstreakData _killstreakBehaviour;
    public KillstreakState killstreakState;

    public KillstreakData killstreakBehaviour
    {
        readonly get => _killstreakBehaviour.Asset!;
        set => _killstreakBehaviour.Asset = value;
    }
}

/// <summary>A killstreak's meter while it charges, its timers and shots while it runs.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct KillstreakState
{
    public bool active;
    public FP chargeMeter;
    public EntityRef target;
    public KillstreakLocations locations;
    public FP cooldownTimer;
    public FP durationTimer;

    /// <summary>Seconds to the next shot, drop or strike.</summary>
    public FP tickTimer;

    public int ammo;
}

/// <summary>Up to three chosen points.</summary>
public struct KillstreakLocations
{
    public const int locationsSize = 3;

    public InlineArray3<FPVector3> locations;

    public KillstreakLocations(FPVector3 first) => locations[0] = first;

    public KillstreakLocations(FPVector3 first, FPVector3 second) : this(first) => locations[1] = second;

    public override readonly int GetHashCode()
    {
        var hash = 223;
        foreach (var location in locations)
            hash = unchecked(hash * 31 + location.GetHashCode());
        return hash;
    }
}
