namespace Vexil.extensions.injector;

public enum InjectionExceptionType
{
    /// <summary>The constructors or properties of some classes need each other.</summary>
    CIRCULAR_DEPENDENCY,
    ILLEGAL_BINDING_VALUE,
    NOT_INSTANTIABLE,
    NULL_BINDING,
    NULL_TARGET,
    NULL_VALUE_INJECTION,
}

/// <summary>An instance could not be created or injected.</summary>
public sealed class InjectionException(InjectionExceptionType type, string message) : Exception(message)
{
    public InjectionExceptionType Type { get; } = type;
}

public enum ReflectionExceptionType
{
    CANNOT_REFLECT_INTERFACE,
    CANNOT_INJECT_INTO_NONPUBLIC_SETTER,
}

/// <summary>A class cannot take part in injection the way it is written.</summary>
public sealed class ReflectionException(ReflectionExceptionType type, string message) : Exception(message)
{
    public ReflectionExceptionType Type { get; } = type;
}
