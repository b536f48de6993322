using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>How far a killstreak is charged.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct KillstreakChargeEventData
{
    public bool isCharged;
    public FP MeterValue;

    /// <summary>The meter as a part of the full charge, from 0 to 1.</summary>
    public FP normalizedMeterValue;

    public override readonly int GetHashCode() =>
        unchecked(((211 * 31 + (isCharged ? 1 : 0)) * 31 + MeterValue.GetHashCode()) * 31 + normalizedMeterValue.GetHashCode());
}

/// <summary>What a killstreak was called on.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct KillstreakSpawnedEventData
{
    public KillstreakLocations targetLocations;
    public int locationsCount;
    public EntityRef target;

    public override readonly int GetHashCode() =>
        unchecked(((227 * 31 + targetLocations.GetHashCode()) * 31 + locationsCount) * 31 + target.GetHashCode());
}

/// <summary>How a killstreak ended.</summary>
public struct KillstreakDestroyedEventData
{
    /// <summary>Its time ran out, as opposed to an early end.</summary>
    public bool hasExpired;

    public override readonly int GetHashCode() => hasExpired ? 1 : 0;
}

/// <summary>Groups of the interface that the tutorial shows and hides.</summary>
public enum UIGroup
{
    None = -2,
    All = -1,
    Movement = 0,
    Abilities = 1,
    MiniMap = 2,
    Timer = 3,
    Scoreboard = 4,
    Tutorial = 5,
}
