using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>How much each kind of event is worth to a killstreak's charge.</summary>
public struct KillstreakChargeWeight
{
    public FP killsWeight;
    public FP assistsWeight;
    public FP sharedWeight;
    public FP campsWeight;
    public FP objectivesWeight;
    public FP selfDeathsWeight;
    public FP alliedDeathsWeight;
    public FP damageDealtWeight;
    public FP damageTakenWeight;
    public FP healingDealtWeight;
    public FP healingTakenWeight;

    public readonly FP GetTotalChargeValue(in KillstreakChargeData data) =>
        data.killsAdded * killsWeight
        + data.assistsAdded * assistsWeight
        + data.sharedAdded * sharedWeight
        + data.campsAdded * campsWeight
        + data.objectivesAdded * objectivesWeight
        + data.selfDeathsAdded * selfDeathsWeight
        + data.alliedDeathsAdded * alliedDeathsWeight
        + data.damageDealt * damageDealtWeight
        + data.damageTaken * damageTakenWeight
        + data.healingDealt * healingDealtWeight
        + data.healingTaken * healingTakenWeight;
}
