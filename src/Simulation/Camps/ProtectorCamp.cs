
namespace Thornmaw.Simulation;

/// <summary>The post of the protector that guards a shield generator or a nexus.</summary>
public sealed unsafe class ProtectorCamp : CampData
{
    private const int DistanceAhead = 5;

    public override CharacterSubType Type() => CharacterSubType.Protector;

    protected override int Capacity => 1;

    protected override void PlaceMob(Camp* camp, Character* mob, int mobIndex, int count)
    {
        mob->Transform2D.Position += MathHelper.DirectionFromRotation(camp->Transform2D.Rotation) * DistanceAhead;
        mob->AICharacterStatus.PatrolLocations = camp->PatrolLocations;
    }
}
