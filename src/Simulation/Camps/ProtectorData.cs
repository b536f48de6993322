namespace Thornmaw.Simulation;

/// <summary>The guard of a team's shield generator or nexus.</summary>
public sealed unsafe class ProtectorData : BaseCampMobData
{
    public override CharacterSubType SubType() => CharacterSubType.Protector;

    public override Character* CreateCharacter(Frame frame, Team team) => CreateMob(frame, team, Layers.MobLayer(team));
}
