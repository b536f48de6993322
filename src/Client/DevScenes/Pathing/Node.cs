using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Pathing;

/// <summary>An authored node of the path search test.</summary>
[Storable]
public struct Node()
{
    public string id = "";

    /// <summary>The search uses x and z.</summary>
    public Vector3 Position;

    /// <summary>Ids of the nodes that this one leads to; they need not lead back.</summary>
    public string[] neighbors = [];

    public bool isCenterBossArea;
}

/// <summary>What a search knows of a node.</summary>
public sealed class TestNode(Node node)
{
    public string id { get; } = node.id;
    public Vector3 Position { get; } = node.Position;
    public string[] neighbors { get; } = node.neighbors;

    /// <summary>The record that it was reached from; none for the start.</summary>
    public TestNode? Parent { get; set; }

    /// <summary>Estimated distance to the end.</summary>
    public float H { get; set; }

    /// <summary>Length of the path from the start.</summary>
    public float G { get; set; }

    public float F => G + H;
}
