namespace Vexil.extensions.injector;

/// <summary>Marks a property, or a parameter of a constructor, that gets its value from a binding of its type and this name.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Parameter)]
public sealed class InjectAttribute(object? name = null) : Attribute
{
    public object? Name { get; } = name;
}

/// <summary>Marks a method that runs when all properties have been filled; lower priorities run first.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class PostConstructAttribute(int priority = 0) : Attribute
{
    public int Priority { get; } = priority;
}

/// <summary>Marks the constructor to use where there are several.</summary>
[AttributeUsage(AttributeTargets.Constructor)]
public sealed class ConstructAttribute : Attribute;

/// <summary>Marks a method of a mediator that hears a signal of that class for as long as the mediator is registered.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class ListensToAttribute(Type signal) : Attribute
{
    public Type Signal { get; } = signal;
}
