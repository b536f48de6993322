using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The generator whose shield keeps its team's gates and nexus safe while it stands.</summary>
public sealed class ShieldGeneratorData : ObjectiveData
{
    public override CharacterSubType SubType() => CharacterSubType.ShieldGenerator;

    protected override void ReportAttack(Frame frame, FPVector2 position, Team team) => frame.Events.OnShieldGenAttacked(position, team);
}
