namespace Thornmaw.Simulation.Authoring;

/// <summary>Connected nodes from which an asset is made.</summary>
public abstract class NodeGraph
{
    private readonly List<Node> _nodes = [];

    public IReadOnlyList<Node> Nodes => _nodes;

    public T Add<T>(T node) where T : Node
    {
        node.Graph = this;
        _nodes.Add(node);
        node.Init();
        return node;
    }

    public void Remove(Node node)
    {
        foreach (var port in node.Ports.Values)
        {
            while (port.IsConnected)
                port.Disconnect(port.Connections[0]);
        }

        _nodes.Remove(node);
    }

    public virtual void ForceUpdate()
    {
    }
}

/// <summary>A graph that no asset can be made from; the message names the node at fault.</summary>
public sealed class GraphException(Node node, string fault) : FormatException($"{node.Name}: {fault}.")
{
    public Node Node => node;
}
