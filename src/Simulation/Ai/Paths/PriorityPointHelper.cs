using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Brakka.Helpers;

/// <summary>Leads bots along the lanes, now forwards, now back, by chance.</summary>
public static unsafe class PriorityPointHelper
{
    private const int EnemyBase = 4;
    private const int Lanes = 3;
    private static readonly FP Third = (FP)100 / 3;

    public static PriorityPoint GetClosestPoint(Character* character, List<PriorityPoint> points)
    {
        var closest = points[0];
        FP nearest = 1000;
        foreach (var point in points)
        {
            var distance = FPVector2.Distance(point.Position, character->Transform2D.Position);
            if (distance >= nearest)
                continue;
            nearest = distance;
            closest = point;
        }

        return closest;
    }

    /// <summary>The weight to go to next: one back, the same, or one forward, which a larger constant makes likelier.</summary>
    public static int NextWeight(Frame frame, PriorityPoint current, Team team, int constant)
    {
        var weight = current.GetWeight(team);
        if (weight == EnemyBase)
            return EnemyBase - 1;
        if (weight == 0)
            return 1;
        var low = Third - constant;
        FP roll = frame.RNG->Next(0, 100);
        if (roll <= low)
            return weight - 1;
        return roll <= low + Third ? weight : weight + 1;
    }

    public static PriorityPoint GetNextPoint(Frame frame, Character* character, List<PriorityPoint> points, int constant)
    {
        var team = character->CharacterStatus.Team;
        var current = GetClosestPoint(character, points);
        var weight = NextWeight(frame, current, team, constant);
        if (weight is 0 or EnemyBase && TryFind(points, team, weight, lane: null, out var end))
            return end;

        var lane = weight == current.GetWeight(team)
            ? OtherLane(frame, current.VerticalPosition)
            : frame.RNG->Next(0, Lanes - 1);
        if (TryFind(points, team, weight, lane, out var next))
            return next;
        SimulationLog.Error("Didn't get a next point..... :thinking:");
        return current;
    }

    private static int OtherLane(Frame frame, int lane)
    {
        if (lane is < 0 or >= Lanes)
            return 0;
        var pick = frame.RNG->Next(0, Lanes - 1);
        return pick < lane ? pick : pick + 1;
    }

    private static bool TryFind(List<PriorityPoint> points, Team team, int weight, int? lane, out PriorityPoint found)
    {
        foreach (var point in points)
        {
            found = point;
            if (point.GetWeight(team) == weight && (lane == null || point.VerticalPosition == lane))
                return true;
        }

        found = default;
        return false;
    }
}
