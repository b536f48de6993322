using System.Globalization;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Pathing;

/// <summary>A bounded A* search over authored nodes, to try out node sets. The match has a path search of its own.</summary>
public sealed class PathingNodeManager : Behaviour
{
    /// <summary>The most records that are expanded, that wait in the queue, and that make a path.</summary>
    private const int Capacity = 256;

    private const float FarthestNode = 1000;

    public Node[] Nodes = [];

    /// <summary>The copy of <see cref="Nodes"/> that the last search worked on.</summary>
    public Node[] TestPathingNodes = [];

    /// <summary>The last path that was found: the end first, without the start.</summary>
    public Node[] TestPath = [];

    public int GetNodeIndex(string id) => Array.FindIndex(Nodes, node => node.id == id);

    public Node GetNode(string id) => GetNodeIndex(id) is >= 0 and var index
        ? Nodes[index]
        : throw new InvalidOperationException($"There is no path node '{id}'.");

    /// <summary>The index of the nearest node, the first of equally near ones; −1 when all are too far.</summary>
    public int FindClosestNode(Vector2 pos)
    {
        var (closest, least) = (-1, FarthestNode);
        for (var i = 0; i < TestPathingNodes.Length; i++)
            if (Vector2.Distance(pos, OnGround(TestPathingNodes[i].Position)) is var distance && distance < least)
                (closest, least) = (i, distance);
        return closest;
    }

    public static float Heuristic(TestNode node, Vector3 end) => Vector2.Distance(OnGround(node.Position), OnGround(end));

    public static float Cost(TestNode node, TestNode parent) => parent.G + Heuristic(node, parent.Position);

    /// <summary>Fills <see cref="TestPath"/> and logs the seconds that it took. A search that fails logs why and keeps the old path.</summary>
    public void FindPath(Vector2 start, Vector2 end, bool excludeCenter)
    {
        var began = Clock.RealSinceStart;
        TestPathingNodes = [.. Nodes];
        var (first, last) = (FindClosestNode(start), FindClosestNode(end));
        if (first < 0 || last < 0)
        {
            Log.Error("Something went wrong", this);
            return;
        }
        try
        {
            var path = new List<Node>();
            for (var record = Search(Nodes[first], Nodes[last], excludeCenter); record.Parent is not null; record = record.Parent)
                path.Add(GetNode(record.id));
            TestPath = [.. path];
            Log.Information((Clock.RealSinceStart - began).ToString(CultureInfo.InvariantCulture));
        }
        catch (InvalidOperationException fault)
        {
            Log.Error(fault.Message, this);
        }
    }

    /// <summary>The record of the end, or the last one expanded when the end was not reached.</summary>
    private TestNode Search(Node start, Node end, bool excludeCenter)
    {
        var current = new TestNode(start);
        var known = new Dictionary<string, TestNode> { [start.id] = current };
        var open = new PriorityQueue<TestNode, float>([(current, 0)]);
        for (var expanded = 0; expanded < Capacity && open.Count > 0; expanded++)
        {
            current = open.Dequeue();
            if (current.id == end.id)
                break;
            foreach (var id in current.neighbors)
            {
                if (known.TryGetValue(id, out var record))
                {
                    if (Cost(record, current) >= record.G)
                        continue;
                    (record.G, record.Parent) = (Cost(record, current), current);
                    if (open.Remove(record, out _, out _))
                        open.Enqueue(record, record.F);
                }
                else if (GetNode(id) is var node && !(excludeCenter && node.isCenterBossArea))
                {
                    if (open.Count == Capacity)
                        throw new InvalidOperationException($"The search gave up at '{current.id}': more than {Capacity} nodes wait to be looked at.");
                    known[id] = record = new TestNode(node) { Parent = current };
                    (record.H, record.G) = (Heuristic(record, end.Position), Cost(record, current));
                    open.Enqueue(record, record.F);
                }
            }
        }
        return current;
    }

    private static Vector2 OnGround(Vector3 place) => new(place.X, place.Z);
}
