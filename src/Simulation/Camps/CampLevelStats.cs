using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A camp at one level.</summary>
public struct CampLevelStats
{
    public static readonly CampLevelStats Empty = new() { mobs = [] };

    public bool canRespawn;

    /// <summary>Seconds from the capture to the return of the mobs.</summary>
    public FP timeToRespawn;

    /// <summary>How near to the camp an intruder has to come for the mobs to attack.</summary>
    public FP enemyAggroRange;

    /// <summary>How far the mobs stray, and how far the camp sees.</summary>
    public FP mobsMaxDistance;
    public CharacterDataLink[] mobs;

    /// <summary>What a capture may grant. Null grants nothing, and draws no random number.</summary>
    public CampBoostData[]? onCapturedBoosts;
}
