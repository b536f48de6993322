namespace Thornmaw.Simulation.Authoring;

/// <summary>Makes a field of a node an input port: what connected nodes deliver comes in here.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InputAttribute : Attribute
{
    /// <summary>The port takes one connection, and a new one replaces the old.</summary>
    public bool Single { get; init; }

    /// <summary>The kind of node that graph files may write in place of a connection.</summary>
    public Type? Inline { get; init; }
}

/// <summary>Makes a field of a node an output port: the node's value goes out here.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OutputAttribute : Attribute
{
    /// <summary>The port takes one connection, and a new one replaces the old.</summary>
    public bool Single { get; init; }
}

/// <summary>Which way values go through a port.</summary>
public enum PortDirection
{
    Input,
    Output,
}
