using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A gate that blocks a lane until it falls.</summary>
public sealed unsafe class GateData : ObjectiveData
{
    public override CharacterSubType SubType() => CharacterSubType.Gate;

    public override void CharacterDeath(Frame frame, Character* gate, EntityRefCharacter killer, AbilityData? ability)
    {
        gate->DynamicBody.Enabled = false;
        base.CharacterDeath(frame, gate, killer, ability);
    }

    /// <summary>The enemy's attacks stop at a gate, so each side's gates have a layer of their own.</summary>
    protected override int BodyLayer(Team team) => team == Team.Blue ? Layers.BlueGate : Layers.RedGate;

    protected override void ReportAttack(Frame frame, FPVector2 position, Team team) => frame.Events.OnGateAttacked(position, team);
}
