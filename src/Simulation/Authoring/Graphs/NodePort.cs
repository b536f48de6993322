namespace Thornmaw.Simulation.Authoring;

/// <summary>A place on a node where connections begin or end.</summary>
public sealed class NodePort(Node node, string name, PortDirection direction, Type valueType, bool single)
{
    private readonly List<NodePort> _connections = [];

    public Node Node => node;

    public string Name => name;

    public PortDirection Direction => direction;

    /// <summary>The type of the values that pass through. A change decides what may be connected from now on.</summary>
    public Type ValueType { get; set; } = valueType;

    /// <summary>The ports at the other ends, in the order in which they were connected.</summary>
    public IReadOnlyList<NodePort> Connections => _connections;

    public bool IsConnected => _connections.Count > 0;

    public bool CanConnect(NodePort other)
    {
        var (input, output) = direction == PortDirection.Input ? (this, other) : (other, this);
        return direction != other.Direction && node != other.Node && input.ValueType.IsAssignableFrom(output.ValueType);
    }

    /// <exception cref="GraphException">The ports don't fit together.</exception>
    public void Connect(NodePort other)
    {
        if (_connections.Contains(other))
            return;
        if (!CanConnect(other))
            throw new GraphException(node, $"'{name}' takes {ValueType.Name}, not the {other.ValueType.Name} of {other.Node.Name}");
        MakeRoom();
        other.MakeRoom();
        _connections.Add(other);
        other._connections.Add(this);
        node.OnCreateConnection(this, other);
        other.Node.OnCreateConnection(this, other);
    }

    public void Disconnect(NodePort other)
    {
        if (!_connections.Remove(other))
            return;
        other._connections.Remove(this);
        node.OnRemoveConnection(this);
        other.Node.OnRemoveConnection(other);
    }

    /// <summary>What the connected nodes deliver, in the order of the connections.</summary>
    public List<T> GetInputValues<T>() => _connections.ConvertAll(output => (T)output.Node.GetValue(output)!);

    /// <summary>What the first connected node delivers, or the fallback without one.</summary>
    public T GetInputValue<T>(T fallback) => IsConnected ? (T)_connections[0].Node.GetValue(_connections[0])! : fallback;

    private void MakeRoom()
    {
        if (single && IsConnected)
            Disconnect(_connections[0]);
    }
}
