namespace Thornmaw.Simulation;

/// <summary>A camp of health pots, which only wait to be picked up.</summary>
public sealed unsafe class InanimateCamp : GroupCamp
{
    public override CharacterSubType Type() => CharacterSubType.HealthPot;

    public override CharacterData? GetMobData(Frame frame, Camp* camp, int mobIndex) => MobAt(GetStatsForLevel(camp).mobs, mobIndex);

    protected override void WakeMob(Frame frame, Character* mob)
    {
    }
}
