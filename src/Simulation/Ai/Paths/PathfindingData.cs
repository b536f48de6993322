using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The walkable points of a map and which of them connect. A node's id is its place in the list.</summary>
[AssetRef, AssetLink]
public sealed class PathfindingData : AssetObject
{
    public PathNode[] Nodes = [];

    /// <summary>Where set, the nodes come from here.</summary>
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

    /// <summary>The node lies where the boss lives: heroes walk around it while it does.</summary>
    public bool isCenterBossArea;
}
