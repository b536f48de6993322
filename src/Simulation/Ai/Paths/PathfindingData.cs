using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The walkable points of a map and which of them connect. A node's id is its place in the list.</summary>
[AssetRef, AssetLink]
public sealed class PathfindingData : AssetObject
{
    public PathNode[] Nodes = [];

    /// <summary>When set, the nodes are generated from this grid.</summary>
    public PathGrid? Grid;

    public override void Loaded()
    {
        if (Grid != null)
            Nodes = Grid.Bake();
    }
}

/// <summary>A walkable point.</summary>
public sealed class PathNode
{
    public int ID = -1;
    public FPVector2 Position;

    /// <summary>The ids of the nodes that can be reached from here in a straight line.</summary>
    public int[] Neighbors = [];

    /// <summary>The node lies in the boss's area, which heroes walk around while the boss is alive.</summary>
    public bool isCenterBossArea;
}
