using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Tells a scripted player where to push the stick: along the way points of the map, which know its walls.</summary>
internal sealed unsafe class WayFinder
{
    private readonly PathSearch _search = new();

    public FPVector2 Direction(Frame frame, FPVector2 from, FPVector2 to)
    {
        var nodes = frame.Global->PathfindingData!.Nodes;
        var start = PathfindingHelper.FindClosestNode(nodes, from);
        var end = PathfindingHelper.FindClosestNode(nodes, to);
        if (start == end || !_search.Find(nodes, start, end, avoidBossArea: false))
            return (to - from).Normalized;
        return (nodes[_search.Path[0]].Position - from).Normalized;
    }
}
