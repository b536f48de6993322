using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>What an AI-driven character remembers.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AICharacterStatus
{
    public const int PatrolLocationsSize = 4;

    public bool IsAI;
    public FPVector2 SpawnLocation;
    public EntityRefContainer LastDamaged;

    /// <summary>Seconds until the last attacker is forgotten.</summary>
    public FP LastDamagedCooldown;

    public InlineArray4<FPVector2> PatrolLocations;
    public int CurrentPatrolIndex;

    /// <summary>The camp that protects this objective.</summary>
    public EntityRefContainer ObjectiveProtectorCamp;

    public AIPathfindingContainer AIPathfindingPoints;
    public FPVector2 LastKnownTargetLocation;
    public bool TargetIsVisible;
}

/// <summary>A point to walk to, or none.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AITargetingContainer
{
    public bool IsNull;
    public FPVector2 Position;
}

/// <summary>The next way points of a path, or none.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AIPathfindingContainer
{
    public const int PointsSize = 5;

    public bool IsNull;
    public InlineArray5<FPVector2> Points;
    public int PathIndex;
}
