using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A point of the lanes, weighted for each team: 0 at the own base, 4 at the enemy's.</summary>
public struct PriorityPoint
{
    public FPVector2 Position;
    public int RedTeamWeight;
    public int BlueTeamWeight;

    /// <summary>The lane's number, which tells points of equal weight apart.</summary>
    public int VerticalPosition;

    public readonly int GetWeight(Team team) => team == Team.Red ? RedTeamWeight : BlueTeamWeight;
}
