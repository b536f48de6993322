using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>
/// Finds the shortest way between two nodes. Keeps its tables from one search to the next, so that searching allocates
/// nothing; matches that run at the same time need a search each.
/// </summary>
public sealed class PathSearch
{
    /// <summary>A search that comes to this many nodes gives up.</summary>
    public const int MostVisits = 512;

    /// <summary>A step whose middle is this near to a gate leads through it or along it.</summary>
    private const int GateReach = 5;

    /// <summary>The longest detour that is better than a shut gate.</summary>
    private static readonly FP GateDetour = 80;

    private readonly PriorityQueue<int, (long Cost, int Order)> _open = new(4 * MostVisits);
    private readonly List<int> _path = [];
    private Visit[] _visits = [];
    private int _discovered;
    private int _search;

    private struct Visit
    {
        /// <summary>The search that discovered the node. Entries of earlier searches count as undiscovered.</summary>
        public int Search;

        /// <summary>Nodes of equal cost are visited in the order of their discovery.</summary>
        public int Order;
        public int Parent;
        public bool IsVisited;
        public long CostSoFar;
        public long CostToEnd;
        public readonly (long, int) Priority => (CostSoFar + CostToEnd, Order);
    }

    /// <summary>The nodes after the start up to the end, or up to the last one visited when no way leads to the end.</summary>
    public IReadOnlyList<int> Path => _path;

    /// <summary>Fills <see cref="Path"/>; false when the search gave up.</summary>
    /// <param name="shutGates">The places of closed gates, which the path avoids unless the detour is too long.</param>
    public bool Find(PathNode[] nodes, int start, int end, bool avoidBossArea, ReadOnlySpan<FPVector2> shutGates = default)
    {
        Begin(nodes.Length);
        Discover(start, new Visit { Parent = start });
        var current = start;
        for (var visits = 1; current != end && TryVisitCheapest(ref current); visits++)
        {
            if (visits == MostVisits)
                return false;
            if (current != end)
                Expand(nodes, current, end, avoidBossArea, shutGates);
        }

        for (; current != start; current = _visits[current].Parent)
            _path.Add(current);
        _path.Reverse();
        return true;
    }

    private void Begin(int nodes)
    {
        if (_visits.Length < nodes)
            _visits = new Visit[nodes];
        _search++;
        _discovered = 0;
        _open.Clear();
        _path.Clear();
    }

    private void Discover(int node, Visit visit)
    {
        visit.Search = _search;
        visit.Order = _discovered++;
        _visits[node] = visit;
        _open.Enqueue(node, visit.Priority);
    }

    private bool TryVisitCheapest(ref int node)
    {
        while (_open.TryDequeue(out var cheapest, out _))
        {
            // A node whose cost has dropped is in the queue twice; the entry with the higher cost is skipped.
            if (_visits[cheapest].IsVisited)
                continue;
            _visits[cheapest].IsVisited = true;
            node = cheapest;
            return true;
        }

        return false;
    }

    private void Expand(PathNode[] nodes, int current, int end, bool avoidBossArea, ReadOnlySpan<FPVector2> shutGates)
    {
        foreach (var id in nodes[current].Neighbors)
        {
            var cost = _visits[current].CostSoFar + Distance(nodes[id], nodes[current]) + GateCost(nodes[id], nodes[current], shutGates);
            ref var known = ref _visits[id];
            if (known.Search != _search)
            {
                if (!avoidBossArea || !nodes[id].isCenterBossArea)
                    Discover(id, new Visit { Parent = current, CostSoFar = cost, CostToEnd = Distance(nodes[id], nodes[end]) });
                continue;
            }

            if (cost >= known.CostSoFar)
                continue;
            known.CostSoFar = cost;
            known.Parent = current;
            if (!known.IsVisited)
                _open.Enqueue(id, known.Priority);
        }
    }

    private static long GateCost(PathNode a, PathNode b, ReadOnlySpan<FPVector2> shutGates)
    {
        foreach (var gate in shutGates)
        {
            if (FPVector2.DistanceSquared((a.Position + b.Position) * FP.Half, gate) < GateReach * GateReach)
                return GateDetour.RawValue;
        }
        return 0;
    }

    private static long Distance(PathNode a, PathNode b) => FPVector2.Distance(a.Position, b.Position).RawValue;
}
