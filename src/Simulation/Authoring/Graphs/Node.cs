using System.Reflection;

namespace Thornmaw.Simulation.Authoring;

/// <summary>One box of a graph. Its ports are the fields that are marked as such; its other public fields are settings.</summary>
public abstract class Node
{
    private readonly Dictionary<string, NodePort> _ports = [];

    protected Node()
    {
        foreach (var field in GetType().GetFields())
        {
            if (field.GetCustomAttribute<InputAttribute>() is { } input)
                _ports[field.Name] = new NodePort(this, field.Name, PortDirection.Input, field.FieldType, input.Single);
            else if (field.GetCustomAttribute<OutputAttribute>() is { } output)
                _ports[field.Name] = new NodePort(this, field.Name, PortDirection.Output, field.FieldType, output.Single);
        }
    }

    /// <summary>The node's name in error messages.</summary>
    public string Name { get; set; } = "";

    public NodeGraph Graph { get; internal set; } = null!;

    public IReadOnlyDictionary<string, NodePort> Ports => _ports;

    public NodePort Port(string name) => _ports[name];

    /// <summary>Rebuilds what the node delivers from its settings and connections.</summary>
    public virtual void ForceUpdate()
    {
    }

    /// <summary>Runs once, when the node comes into its graph.</summary>
    public virtual void Init()
    {
    }

    /// <summary>What the node delivers through an output port.</summary>
    public virtual object? GetValue(NodePort port) => null;

    public virtual void OnCreateConnection(NodePort from, NodePort to)
    {
    }

    public virtual void OnRemoveConnection(NodePort port)
    {
    }
}
