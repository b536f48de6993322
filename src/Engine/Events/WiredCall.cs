using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>A listener that a scene or template file gave to an event: a target, a method and what to hand to it.</summary>
[Storable]
public sealed class WiredCall
{
    public EngineObject? Target;
    public string Method = "";
    public List<WiredArgument> Arguments = [];
}

/// <summary>One argument of a <see cref="WiredCall"/>: a value of the event, or one that stands in the file.</summary>
[Storable]
public sealed class WiredArgument
{
    /// <summary>Position of the event's own value, or -1 for a fixed one.</summary>
    public int FromEvent = -1;

    /// <summary>A fixed value as text, in the form that the method's parameter type is stored in.</summary>
    public string Text = "";

    /// <summary>A fixed object.</summary>
    public EngineObject? Object;
}

/// <summary>An event to which files can add listeners.</summary>
public interface IWiredEvent
{
    /// <summary>Types of the values that the event hands on, in order.</summary>
    IReadOnlyList<Type> ParameterTypes { get; }

    /// <summary>
    /// Adds a listener that a file describes. <paramref name="method"/> is the method that the call names. It has one parameter
    /// for each argument, and every fixed value can be read as the type of its parameter.
    /// </summary>
    void AddWiredCall(WiredCall call, MethodInfo method);
}
