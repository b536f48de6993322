using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>What one event of the match adds to a killstreak's charge, before it is weighted.</summary>
public struct KillstreakChargeData
{
    public int killsAdded;
    public int assistsAdded;
    public int sharedAdded;
    public int campsAdded;
    public int objectivesAdded;
    public int selfDeathsAdded;
    public int alliedDeathsAdded;
    public FP damageDealt;
    public FP damageTaken;
    public FP healingDealt;
    public FP healingTaken;
}
