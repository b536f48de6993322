namespace Thornmaw.Simulation;

/// <summary>The boss's lair; the match has one.</summary>
public sealed unsafe class BossCamp : CampData
{
    public override CharacterSubType Type() => CharacterSubType.BossMob;

    protected override int Capacity => 1;

    /// <summary>The lair belongs to no team, whatever the caller asks for.</summary>
    public override Camp* CreateCamp(Frame frame, ObjectivePoint spawnTransform, Team team) =>
        Register(frame, base.CreateCamp(frame, spawnTransform, Team.None));

    public override Camp* CreateCamp(Frame frame, CampPoint campPoint) => Register(frame, base.CreateCamp(frame, campPoint));

    private static Camp* Register(Frame frame, Camp* camp)
    {
        if (camp != null)
            frame.Global->ObjectiveController.BossCamp = camp->EntityRef;
        return camp;
    }
}
