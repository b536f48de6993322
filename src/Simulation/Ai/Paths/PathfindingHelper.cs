using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Brakka.Helpers;

/// <summary>Writes short paths over the map's nodes for characters that cannot walk straight to their goal.</summary>
public static unsafe class PathfindingHelper
{
    private const int GatesOfATeam = 3;

    // Matches may run side by side, each on its own thread.
    [ThreadStatic] private static PathSearch? _search;

    /// <summary>
    /// Gives the character the next few waypoints towards the end. When no path is found its old one stays, unless that one
    /// is used up: then the character has no path and looks for one again.
    /// </summary>
    public static void FindPath(Frame frame, Character* character, FPVector2 startPos, FPVector2 endPos)
    {
        ref var path = ref character->AICharacterStatus.AIPathfindingPoints;
        if (!TryFindPath(frame, character, startPos, endPos, ref path) && path.PathIndex >= AIPathfindingContainer.PointsSize)
        {
            path.IsNull = true;
            path.PathIndex = 0;
        }
    }

    /// <summary>The node nearest to a point, or -1 when none is near at all.</summary>
    public static int FindClosestNode(PathNode[] nodes, FPVector2 position)
    {
        var closest = -1;
        FP nearest = 1000 * 1000;
        for (var i = 0; i < nodes.Length; i++)
        {
            var distance = FPVector2.DistanceSquared(nodes[i].Position, position);
            if (distance >= nearest)
                continue;
            nearest = distance;
            closest = i;
        }

        return closest;
    }

    private static bool TryFindPath(Frame frame, Character* character, FPVector2 startPos, FPVector2 endPos, ref AIPathfindingContainer path)
    {
        var nodes = frame.Global->PathfindingData?.Nodes ?? [];
        var start = FindClosestNode(nodes, startPos);
        var end = FindClosestNode(nodes, endPos);
        if (start < 0 || end < 0)
        {
            SimulationLog.Error(start < 0 ? "PATHFINDING FAILED: No start node found" : "PATHFINDING FAILED: No end node found");
            return false;
        }

        if (start == end)
        {
            for (var i = 0; i < AIPathfindingContainer.PointsSize; i++)
                path.Points[i] = nodes[end].Position;
            path.PathIndex = 0;
            path.IsNull = false;
            return true;
        }

        var search = _search ??= new PathSearch();
        var shutGates = GatesToGoAround(frame, character->CharacterStatus.Team, stackalloc FPVector2[GatesOfATeam]);
        if (!search.Find(nodes, start, end, KeepsOutOfBossArea(frame, character, nodes[start], nodes[end]), shutGates))
        {
            SimulationLog.Error("PATHFINDING FAILED: Hit Force Quit Count");
            return false;
        }

        if (search.Path.Count == 0)
        {
            SimulationLog.Error($"PATHFINDING FAILED: No way leads from node {start} to node {end}");
            return false;
        }

        for (var i = 0; i < AIPathfindingContainer.PointsSize; i++)
            path.Points[i] = nodes[search.Path[FPMath.Min(i, search.Path.Count - 1)]].Position;
        path.PathIndex = 0;
        path.IsNull = false;
        return true;
    }

    /// <summary>
    /// The enemy's standing gates, once one of them has fallen. A bot that flees from the enemy's base attacks nothing, and would
    /// push against the nearest gate until it dies.
    /// </summary>
    private static Span<FPVector2> GatesToGoAround(Frame frame, Team team, Span<FPVector2> places)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        ReadOnlySpan<EntityRefContainer> gates = team == Team.Blue
            ? [structures.RedMiddleGate, structures.RedBottomGate, structures.RedTopGate]
            : [structures.BlueMiddleGate, structures.BlueBottomGate, structures.BlueTopGate];
        var (standing, isOneOpen) = (0, false);
        foreach (var reference in gates)
        {
            var gate = frame.GetCharacter(reference);
            if (gate != null && gate->CharacterStatus.IsDead)
                isOneOpen = true;
            else if (gate != null)
                places[standing++] = gate->Transform2D.Position;
        }
        return isOneOpen ? places[..standing] : [];
    }

    /// <summary>Heroes walk around a living boss unless they are after it or already there.</summary>
    private static bool KeepsOutOfBossArea(Frame frame, Character* character, PathNode start, PathNode end)
    {
        if (start.isCenterBossArea || end.isCenterBossArea || character->CharacterData.Type() != CharacterType.Hero)
            return false;
        var camp = frame.GetCamp(frame.Global->ObjectiveController.BossCamp);
        return camp != null && !camp->CampStatus.IsDead && character->AITarget.Position != camp->Transform2D.Position;
    }
}
