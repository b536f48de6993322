using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The heart of a team's base; whoever loses it loses the match.</summary>
public sealed class NexusData : ObjectiveData
{
    public override CharacterSubType SubType() => CharacterSubType.Nexus;

    protected override void ReportAttack(Frame frame, FPVector2 position, Team team) => frame.Events.OnNexusAttacked(position, team);
}
