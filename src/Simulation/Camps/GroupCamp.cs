using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A camp with one mob in its middle and the others, which belong to no team, beside it.</summary>
public abstract unsafe class GroupCamp : CampData
{
    protected override void PlaceMob(Camp* camp, Character* mob, int mobIndex, int count)
    {
        if (mobIndex == 0)
            return;
        var angle = camp->Transform2D.Rotation * FP.Deg2Rad + (count / 2 - 1);
        mob->CharacterStatus.Team = Team.None;
        mob->Transform2D.Position += new FPVector2(-2 * FPMath.Cos(angle), 2 * FPMath.Sin(angle));
    }
}
